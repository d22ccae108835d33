#pragma once

/// Lets the interfaces that several threads call cross between them. Every library that hands one over calls it first.
void RegisterProxies();
