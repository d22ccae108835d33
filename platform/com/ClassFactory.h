#pragma once

#include "platform/com/ComObject.h"

/// Creates the objects of one class for other libraries.
class IClassFactory : public IUnknown
{
public:
    static constexpr Guid Iid = u"00000001-0000-0000-C000-000000000046"_guid;

    /// `outer` is null unless the new object should be a part of another one.
    virtual HRESULT CreateInstance(IUnknown* outer, const Guid& iid, void** object) = 0;
};

/// Creates an object and returns a counted pointer to its interface `iid`.
using ObjectCreator = HRESULT (*)(const Guid& iid, void** object);

/// Creates objects that need no arguments and can't fail to be built.
template <typename Class>
HRESULT CreateObject(const Guid& iid, void** object)
{
    return MakeCom<Class>()->QueryInterface(iid, object);
}

/// Creates objects that can't be a part of another one.
class ClassFactory : public ComObject<IClassFactory>
{
public:
    explicit ClassFactory(ObjectCreator creator) : m_creator(creator) {}
    HRESULT CreateInstance(IUnknown* outer, const Guid& iid, void** object) override
    {
        return outer ? CLASS_E_NOAGGREGATION : m_creator(iid, object);
    }

private:
    ObjectCreator m_creator;
};
