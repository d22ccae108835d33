/*
 * Stands in for the receiver of the driver's notifications, so that a test can state with gMock
 * which signals it expects, with which arguments and how often, and can choose the answers to
 * those that return a value.
 */
#pragma once

#include "interfaces/DTMNotification.h"

#include <gmock/gmock.h>

/* A call without an expectation only gives a warning, unless the test wraps the mock in NiceMock
   or StrictMock. */
class MockDTMNotification : public IDTMNotification
{
public:
    MOCK_METHOD(void, SignalParameterChanged, (), (override));
    /* Without an action from the test, gMock returns false here, so a test that needs consent must
       set it. */
    MOCK_METHOD(bool, SignalSaveRequest, (), (override));
    MOCK_METHOD(void, SignalFunctionChanged, (), (override));
    MOCK_METHOD(void, SignalFunctionFinished, (const Text&, bool), (override));
    MOCK_METHOD(void, SignalApplicationClosed, (const Text&), (override));
    MOCK_METHOD(void, SignalPreparedToRelease, (), (override));
    MOCK_METHOD(void, SignalScanResponse, (const Text&, const Text&), (override));
    MOCK_METHOD(void, SignalError, (const Text&), (override));
    MOCK_METHOD(void, SignalOnlineStateChanged, (bool), (override));
    MOCK_METHOD(void, SignalProgress, (const Text&, std::int32_t, bool), (override));
    MOCK_METHOD(void, SignalPreparedToReleaseCommunication, (), (override));
    MOCK_METHOD(void, SignalUploadFinished, (const Text&, bool), (override));
    MOCK_METHOD(void, SignalDownloadFinished, (const Text&, bool), (override));
    MOCK_METHOD(void, SignalPrint, (std::int32_t, bool), (override));
    MOCK_METHOD(bool, SignalAuditTrailTransaction, (bool), (override));
    MOCK_METHOD(void, SignalAuditTrailEvent, (const Text&), (override));
    MOCK_METHOD(void, SignalItemListResponse, (const Text&, const Text&), (override));
    MOCK_METHOD(void, SignalWriteResponse, (const Text&, const Text&), (override));
    MOCK_METHOD(void, SignalReadResponse, (const Text&, const Text&), (override));
};
