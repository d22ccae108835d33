#pragma once

#include "frame/Instance.h"

#include <filesystem>

/// Opens each user interface of the instance, walks through its pages, and saves a picture of every one as a PNG file:
/// "Online parameters/12 Process values.png". Returns how many there are.
int SavePictures(const Instance& instance, const std::filesystem::path& folder);
