#pragma once

class CDefaultErrorTexts;
class CGIT;
class CLanguageSupport;
class CLogger;
class CXMLLoader;
class INamespaceManager;

// The objects that live as long as the library. They are built in one fixed order and destroyed in the reverse.

CLogger& GetLogger();
CLanguageSupport& GetLanguageSupport();
CXMLLoader& GetXMLLoader();
CDefaultErrorTexts& GetDefaultErrorTexts();
CGIT& GetGIT();

/// For documents whose queries need no prefixes.
INamespaceManager& GetNullNamespaceManager();
/// Knows the prefixes of the documents that the frame hands in.
INamespaceManager& GetFdtCommonNamespaceManager();
