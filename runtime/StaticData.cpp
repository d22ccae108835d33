#include "runtime/StaticData.h"

#include "runtime/DefaultErrorTexts.h"
#include "runtime/GIT.h"
#include "runtime/LanguageSupportImpl.h"
#include "runtime/NamespaceManager.h"
#include "runtime/RingLogger.h"
#include "runtime/XMLLoader.h"

namespace {

/// The members are built in this order. None of their constructors may call an accessor of this file.
struct StaticData
{
    CXMLLoaderImpl xmlLoader;
    CLanguageSupportImpl languageSupport;
    CFdtCommonNamespaceManager fdtCommonNamespaceManager;
    CRingLogger logger;
    CDefaultErrorTextsImpl defaultErrorTexts;
    CGIT git;
};

/// The first call builds the objects. It may come while other static objects are still being built.
///
/// They are never destroyed, as threads still log and look up texts while the process ends. Nothing is lost, because
/// the log writes each entry at once.
StaticData& Objects()
{
    static StaticData& objects = *new StaticData;
    return objects;
}

} // namespace

CLogger& GetLogger()
{
    return Objects().logger;
}

CLanguageSupport& GetLanguageSupport()
{
    return Objects().languageSupport;
}

CDefaultErrorTexts& GetDefaultErrorTexts()
{
    return Objects().defaultErrorTexts;
}

CGIT& GetGIT()
{
    return Objects().git;
}

CXMLLoader& GetXMLLoader()
{
    return Objects().xmlLoader;
}

INamespaceManager& GetFdtCommonNamespaceManager()
{
    return Objects().fdtCommonNamespaceManager;
}
