#pragma once

#include <memory>

class IMethod;
struct CHARTMethodEnvironment;
struct MethodDefinition;

/// The method implements what `DataMethods.h` has for it, too. The definition must outlive it.
std::unique_ptr<IMethod> CreateMethod(const MethodDefinition& definition, CHARTMethodEnvironment& environment);
