#pragma once

class IControlNotifier;
class IHistogramDataCallback;
class ITestResposneCallback;
class IVirtualMemory;

// Some device methods can also fetch data for an open window. They then show no pages, and the caller gets their
// errors. Call them through `IOperations::UseMethod`.

/// Moves the valve and shows how it responds.
class IGraphTest
{
public:
    virtual ~IGraphTest() = default;
    virtual void RunTest(ITestResposneCallback& callback, IVirtualMemory& dataSet) = 0;
};

class IHistogramReader
{
public:
    virtual ~IHistogramReader() = default;
    virtual void ReadHistogram(IHistogramDataCallback& callback, IVirtualMemory& dataSet) = 0;
};

/// Reads the records of a log and sends them to the controls as a `GridView` document.
class IGridDataReader
{
public:
    virtual ~IGridDataReader() = default;
    virtual void ReadGridData(IControlNotifier& controls, IVirtualMemory& dataSet) = 0;
};
