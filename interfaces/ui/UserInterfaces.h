#pragma once

#include <cstdint>
#include <string_view>

// The functions document offers these functions to the frame.
constexpr std::int32_t OfflineFunction = 2;
constexpr std::int32_t OnlineFunction = 3;
constexpr std::int32_t AboutFunction = 10;
constexpr std::int32_t CompareFunction = 200;
constexpr std::int32_t TestResponseFolderFunction = 700000;
constexpr std::int32_t ReportFolderFunction = 700001;
constexpr std::int32_t ParametersReportFunction = 700002;

// These are the ProgIDs of the controls.
constexpr std::u16string_view OfflineControl = u"ZorvikQ50_OfflineUI.UICtrl";
constexpr std::u16string_view OnlineControl = u"ZorvikQ50_OnlineUI.UICtrl";
constexpr std::u16string_view CompareControl = u"VarnetQ50CompareUI.UICtrl";
constexpr std::u16string_view AboutControl = u"DTMAboutUI11.UICtrl";
constexpr std::u16string_view ObserveControl = u"DTMObserveUI11.UICtrl";
