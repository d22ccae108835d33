#pragma once

#include "device_model/services/IHARTCommunication.h"

/// Collects the reasons of failures until the end of the scope. The user gets no message about them.
class CFailureCollector
{
public:
    CFailureCollector(IHARTCommunication& communication, std::vector<std::u16string>& reasons)
        : m_communication(communication)
    {
        m_communication.CollectFailures(&reasons);
    }
    ~CFailureCollector() { m_communication.CollectFailures(nullptr); }
    CFailureCollector(const CFailureCollector&) = delete;
    CFailureCollector& operator=(const CFailureCollector&) = delete;

private:
    IHARTCommunication& m_communication;
};

/// Until the end of the scope, a command without an answer only throws, because the caller tells the user. Scopes may
/// be nested, as printing runs methods.
class CQuietLostAnswers
{
public:
    explicit CQuietLostAnswers(IHARTCommunication& communication)
        : m_communication(communication), m_wasOn(communication.LeaveLostAnswersToCaller(true))
    {
    }
    ~CQuietLostAnswers() { m_communication.LeaveLostAnswersToCaller(m_wasOn); }
    CQuietLostAnswers(const CQuietLostAnswers&) = delete;
    CQuietLostAnswers& operator=(const CQuietLostAnswers&) = delete;

private:
    IHARTCommunication& m_communication;
    const bool m_wasOn;
};
