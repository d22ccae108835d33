#pragma once

class IControlNotifier;
class IHistogramDataCallback;
class ITestResposneCallback;
class IVirtualMemory;

// What some device methods can do besides their ordinary run: they bring data into an open window. They show no method
// pages then, and errors reach the caller. Call them through `IOperations::UseMethod`.

/// Moves the valve, and shows how it responds.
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

/// Reads the records of a log, and sends them to the controls as a `GridView` document.
class IGridDataReader
{
public:
    virtual ~IGridDataReader() = default;
    virtual void ReadGridData(IControlNotifier& controls, IVirtualMemory& dataSet) = 0;
};
