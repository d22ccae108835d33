/*
 * Starts a function on its own thread; an empty function gives false.
 */
#include "runtime/InvokeDecoupler.h"

#include "runtime/ThreadRunner.h"

bool CInvokeDecoupler::StartDecoupledThread(std::function<void()> function)
{
    return function && Threading::CThreadRunner::Start(std::move(function)).IsValid();
}
