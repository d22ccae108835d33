#pragma once

#include "device_model/IInitializer.h"

class CCommandAssembler;
class CCommandSelector;
class ICommonServices;
class IMenuBuilder;
class INameLookup;
class IVirtualMemory;
struct CHARTMethodEnvironment;

// These base classes hold what initializers work with. All of it must outlive them.

class CParameterInitializerBase : public IInitializer
{
protected:
    /// Names are registered only when there are services. It is enough to pass these for one data set.
    CParameterInitializerBase(IVirtualMemory& memory, ICommonServices* services)
        : m_memory(memory), m_services(services)
    {
    }

    IVirtualMemory& m_memory;
    ICommonServices* m_services;
};

class CCommandInitializerBase : public IInitializer
{
protected:
    CCommandInitializerBase(CCommandAssembler& assembler, CCommandSelector& selector)
        : m_assembler(assembler), m_selector(selector)
    {
    }

    CCommandAssembler& m_assembler;
    CCommandSelector& m_selector;
};

class CMenuInitializerBase : public IInitializer
{
protected:
    CMenuInitializerBase(IMenuBuilder& menus, INameLookup& names) : m_menus(menus), m_names(names) {}

    IMenuBuilder& m_menus;
    INameLookup& m_names;
};

class CMethodInitializerBase : public IInitializer
{
protected:
    explicit CMethodInitializerBase(CHARTMethodEnvironment& environment) : m_environment(environment) {}

    CHARTMethodEnvironment& m_environment;
};
