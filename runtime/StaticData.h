#pragma once

class CDefaultErrorTexts;
class CGIT;
class CLanguageSupport;
class CLogger;
class CXMLLoader;
class INamespaceManager;

// These objects live from their first use to the end of the process. They are built in a fixed order, and threads may
// use them while the process ends.

CLogger& GetLogger();
CLanguageSupport& GetLanguageSupport();
CXMLLoader& GetXMLLoader();
CDefaultErrorTexts& GetDefaultErrorTexts();
CGIT& GetGIT();

/// Knows the prefixes of the documents that the frame hands in.
INamespaceManager& GetFdtCommonNamespaceManager();
