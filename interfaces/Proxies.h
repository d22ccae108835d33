#pragma once

/// Registers the proxies through which threads call each other's interfaces. Every library must call it before it
/// passes an interface to another thread.
void RegisterProxies();
