#pragma once

#include <memory>

class IMethod;
struct CHARTMethodEnvironment;
struct MethodDefinition;

/// Creates a method. If its definition fetches data for a window, the method also has the fitting interface of
/// `DataMethods.h`. The definition must outlive the method.
std::unique_ptr<IMethod> CreateMethod(const MethodDefinition& definition, CHARTMethodEnvironment& environment);
