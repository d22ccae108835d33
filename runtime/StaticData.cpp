#include "runtime/StaticData.h"

#include "runtime/DefaultErrorTexts.h"
#include "runtime/GIT.h"
#include "runtime/LanguageSupportImpl.h"
#include "runtime/NamespaceManager.h"
#include "runtime/RingLogger.h"
#include "runtime/XMLLoader.h"

namespace {

/// Built in the order of its members. No constructor of a member may call an accessor of this file.
struct StaticData
{
    CXMLLoaderImpl xmlLoader;
    CLanguageSupportImpl languageSupport;
    CFdtCommonNamespaceManager fdtCommonNamespaceManager;
    CRingLogger logger;
    CDefaultErrorTextsImpl defaultErrorTexts;
    CGIT git;
};

/// Built by whoever asks first, also while other static objects are being built.
///
/// Never destroyed: threads log and look up texts while the process ends. Nothing is lost by it, as the log keeps no
/// entry back and the system takes the memory.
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
