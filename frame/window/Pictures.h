#pragma once

#include "frame/Instance.h"

#include <chrono>
#include <filesystem>
#include <functional>
#include <string>

class QWidget;

/// Opens each user interface of the instance, and walks through its pages. After the time, in which values arrive, the
/// visitor sees the window and the name of the page: "Online parameters/02 Process values".
void VisitPages(const Instance& instance, std::chrono::milliseconds timeForPage,
                const std::function<void(const std::string& name, QWidget& window)>& visitor);

/// Saves a picture of every page as a PNG file of that name. Returns how many there are.
int SavePictures(const Instance& instance, const std::filesystem::path& folder);
