#pragma once

class IMenuBuilder;
class IVirtualMemory;

/// Belongs to a parameter and adapts others to its value: ranges, choices, pictures.
///
/// It works only on the data set that it was made for.
class CUpdaterBase
{
public:
    explicit CUpdaterBase(IVirtualMemory& memory) : m_memory(memory) {}
    virtual ~CUpdaterBase() = default;
    CUpdaterBase(const CUpdaterBase&) = delete;
    CUpdaterBase& operator=(const CUpdaterBase&) = delete;

    /// Runs after the value was edited, after a new one arrived, and after all values were replaced.
    virtual void Update() = 0;

    void SetMenus(IMenuBuilder& menus) { m_menus = &menus; }

protected:
    IVirtualMemory& m_memory;
    /// Null until the device model is complete.
    IMenuBuilder* m_menus = nullptr;
};
