#pragma once

#include <memory>

class IMethod;
struct CHARTMethodEnvironment;
struct MethodDefinition;

/// Creates a method, which also has the interface of `DataMethods.h` that its definition needs. The definition must
/// outlive the method.
std::unique_ptr<IMethod> CreateMethod(const MethodDefinition& definition, CHARTMethodEnvironment& environment);
