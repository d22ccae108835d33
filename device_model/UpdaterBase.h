#pragma once

class IMenuBuilder;
class IVirtualMemory;

/// Belongs to a parameter and adapts other parameters to its value: their ranges, choices and pictures.
///
/// It changes only the data set that it was made for.
class CUpdaterBase
{
public:
    explicit CUpdaterBase(IVirtualMemory& memory) : m_memory(memory) {}
    virtual ~CUpdaterBase() = default;
    CUpdaterBase(const CUpdaterBase&) = delete;
    CUpdaterBase& operator=(const CUpdaterBase&) = delete;

    /// Called after the value was edited, after a new one has arrived, and after all values were replaced.
    virtual void Update() = 0;

    void SetMenus(IMenuBuilder& menus) { m_menus = &menus; }

protected:
    IVirtualMemory& m_memory;
    /// The pointer is null until the device model is complete.
    IMenuBuilder* m_menus = nullptr;
};
