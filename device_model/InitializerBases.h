#pragma once

#include "device_model/IInitializer.h"

class CCommandAssembler;
class CCommandSelector;
class ICommonServices;
class IMenuBuilder;
class INameLookup;
class IVirtualMemory;
struct CHARTMethodEnvironment;

// What initializers are given. It all outlives them.

class CParameterInitializerBase : public IInitializer
{
protected:
    /// Names are entered only when there are services: one data set of several does it.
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
