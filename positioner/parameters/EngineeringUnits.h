#pragma once

#include "device_model/ParameterDefinition.h"

/// These are the engineering unit codes of HART.
inline constexpr CPossibleEnumValue engineeringUnits[] = {
    // Temperature
    {32, u"degC", u"degrees_celsius_help"},
    {33, u"degF", u"degrees_fahrenheit_help"},
    {34, u"degR", u"degrees_rankine_help"},
    {35, u"Kelvin", u"degrees_kelvin_help"},

    // Pressure
    {1, u"InH2O", u"inches_of_water_68_degrees_F_help"},
    {2, u"InHg", u"inches_of_mercury_0_degrees_C_help"},
    {3, u"FtH2O", u"feet_of_water_68_degrees_F_help"},
    {4, u"mmH2O", u"millimeters_of_water_68_degrees_F_help"},
    {5, u"mmHg", u"millimeters_of_mercury_0_degrees_C_help"},
    {6, u"psi", u"pounds_per_square_inch_help"},
    {7, u"bar", u"bars_help"},
    {8, u"mbar", u"millibars_help"},
    {9, u"g_SqCm", u"grams_per_square_centimeter_help"},
    {10, u"kg_SqCm", u"kilograms_per_square_centimeter_help"},
    {11, u"PA", u"pascals_help"},
    {12, u"kPA", u"kilopascals_help"},
    {13, u"torr", u"torr_help"},
    {14, u"ATM", u"atmospheres_help"},
    {145, u"in_H2O_60_degrees_F", u"inches_of_water_60_degrees_F_help"},
    {237, u"mega_pascals", u"megapascals_help"},
    {238, u"in_H2O_4_degrees_C", u"inches_of_water_4_degrees_C_help"},
    {239, u"mm_H2O_4_degrees_C", u"millimeters_of_water_4_degrees_C_help"},

    // Volumetric flow
    {15, u"CuFt_min", u"cubic_feet_per_minute_help"},
    {16, u"gal_min", u"gallons_per_minute_help"},
    {17, u"l_min", u"liters_per_minute_help"},
    {18, u"ImpGal_min", u"imperial_gallons_per_minute_help"},
    {19, u"CuMtr_hr", u"cubic_meter_per_hour_help"},
    {22, u"gal_s", u"gallons_per_second_help"},
    {23, u"MillionGal_day", u"million_gallons_per_day_help"},
    {24, u"l_s", u"liters_per_second_help"},
    {25, u"MilL_day", u"million_liters_per_day_help"},
    {26, u"CuFt_s", u"cubic_feet_per_second_help"},
    {27, u"CuFt_day", u"cubic_feet_per_day_help"},
    {28, u"CuMtr_s", u"cubic_meters_per_second_help"},
    {29, u"CuMtr_day", u"cubic_meters_per_day_help"},
    {30, u"ImpGal_hr", u"imperial_gallons_per_hour_help"},
    {31, u"ImpGal_day", u"imperial_gallons_per_day_help"},
    {121, u"normal_cubic_meter_per_hour", u"normal_cubic_meter_per_hour_help"},
    {122, u"normal_liter_per_hour", u"normal_liter_per_hour_help"},
    {123, u"standard_cubic_feet_per_minute", u"standard_cubic_feet_per_minute_help"},
    {130, u"CuFt_hr", u"cubic_feet_per_hour_help"},
    {131, u"CuMtr_min", u"cubic_meters_per_minute_help"},
    {132, u"bbl_s", u"barrels_per_second_help"},
    {133, u"bbl_min", u"barrels_per_minute_help"},
    {134, u"bbl_hr", u"barrels_per_hour_help"},
    {135, u"bbl_day", u"barrels_per_day_help"},
    {136, u"gal_hr", u"gallons_per_hour_help"},
    {137, u"ImpGal_s", u"imperial_gallons_per_second_help"},
    {138, u"l_hr", u"liters_per_hour_help"},
    {235, u"gallons_per_day", u"gallons_per_day_help"},

    // Velocity
    {20, u"ft_s", u"feet_per_second_help"},
    {21, u"mtr_s", u"meters_per_second_help"},
    {114, u"in_s", u"inches_per_second_help"},
    {115, u"in_min", u"inches_per_minute_help"},
    {116, u"ft_min", u"feet_per_minute_help"},
    {120, u"mtr_hr", u"meters_per_hour_help"},

    // Volume
    {40, u"gal", u"gallons_help"},
    {41, u"liter", u"liters_help"},
    {42, u"ImpGal", u"imperial_gallons_help"},
    {43, u"CuMtr", u"cubic_meters_help"},
    {46, u"bbl", u"barrels_help"},
    {110, u"bush", u"bushels_help"},
    {111, u"CuYd", u"cubic_yards_help"},
    {112, u"CuFt", u"cubic_feet_help"},
    {113, u"CuIn", u"cubic_inches_help"},
    {124, u"bbl_liq", u"bbl_liq_help"},
    {166, u"normal_cubic_meter", u"normal_cubic_meter_help"},
    {167, u"normal_liter", u"normal_liter_help"},
    {168, u"standard_cubic_feet", u"standard_cubic_feet_help"},
    {236, u"hecto_liter", u"hectoliters_help"},

    // Length
    {44, u"ft", u"feet_help"},
    {45, u"meter", u"meters_help"},
    {47, u"in", u"inches_help"},
    {48, u"cm", u"centimeters_help"},
    {49, u"mm", u"millimeters_help"},

    // Time
    {50, u"min", u"minutes_help"},
    {51, u"sec", u"seconds_help"},
    {52, u"hr", u"hours_help"},
    {53, u"day", u"days_help"},

    // Mass
    {60, u"gram", u"grams_help"},
    {61, u"kg", u"kilograms_help"},
    {62, u"MetTon", u"metric_tons_help"},
    {63, u"lb", u"pounds_help"},
    {64, u"ShTon", u"short_tons_help"},
    {65, u"LTon", u"long_tons_help"},
    {125, u"ounce", u"ounce_help"},

    // Mass flow
    {70, u"g_s", u"grams_per_second_help"},
    {71, u"g_min", u"grams_per_minute_help"},
    {72, u"g_hr", u"grams_per_hour_help"},
    {73, u"kg_s", u"kilograms_per_second_help"},
    {74, u"kg_min", u"kilograms_per_minute_help"},
    {75, u"kg_hr", u"kilograms_per_hour_help"},
    {76, u"kg_day", u"kilograms_per_day_help"},
    {77, u"MetTon_min", u"metric_tons_per_minute_help"},
    {78, u"MetTon_hr", u"metric_tons_per_hour_help"},
    {79, u"MetTon_day", u"metric_tons_per_day_help"},
    {80, u"lb_s", u"pounds_per_second_help"},
    {81, u"lb_min", u"pounds_per_minute_help"},
    {82, u"lb_hr", u"pounds_per_hour_help"},
    {83, u"lb_day", u"pounds_per_day_help"},
    {84, u"ShTon_min", u"short_tons_per_minute_help"},
    {85, u"ShTon_hr", u"short_tons_per_hour_help"},
    {86, u"ShTon_day", u"short_tons_per_day_help"},
    {87, u"LTon_hr", u"long_tons_per_hour_help"},
    {88, u"LTon_day", u"long_tons_per_day_help"},

    // Mass per volume
    {90, u"SGU", u"specific_gravity_units_help"},
    {91, u"g_CuCm", u"grams_per_cubic_centimeter_help"},
    {92, u"kg_CuMtr", u"kilograms_per_cubic_meter_help"},
    {93, u"lb_gal", u"pounds_per_gallon_help"},
    {94, u"lb_CuFt", u"pounds_per_cubic_foot_help"},
    {95, u"g_ml", u"grams_per_milliliter_help"},
    {96, u"kg_l", u"kilograms_per_liter_help"},
    {97, u"g_l", u"grams_per_liter_help"},
    {98, u"lb_CuIn", u"pounds_per_cubic_inch_help"},
    {99, u"ShTon_CuYd", u"short_tons_per_cubic_yard_help"},
    {100, u"degTwad", u"degrees_twaddell_help"},
    {102, u"degBaum_hv", u"degrees_baume_heavy_help"},
    {103, u"degBaum_lt", u"degrees_baume_light_help"},
    {104, u"degAPI", u"degrees_API_help"},
    {146, u"ug_l", u"ug_l_help"},
    {147, u"ug_m3", u"ug_m3_help"},

    // Viscosity
    {54, u"centi_stokes", u"centistokes_help"},
    {55, u"cpoise", u"centipoise_help"},

    // Electromotive force
    {36, u"mV", u"millivolts_help"},
    {58, u"v", u"volts_help"},

    // Current
    {39, u"mA", u"milliamperes_help"},

    // Resistance
    {37, u"Ohm", u"ohms_help"},
    {163, u"kOhm", u"kohms_help"},

    // Energy
    {69, u"newton_meter", u"newton_meter_help"},
    {89, u"deka_therm", u"deka_therm_help"},
    {126, u"foot_pound_force", u"foot_pound_force_help"},
    {128, u"kilo_watt_hour", u"kilo_watt_hour_help"},
    {162, u"mega_calorie", u"mega_calorie_help"},
    {164, u"mega_joule", u"mega_joule_help"},
    {165, u"british_thermal_unit", u"british_thermal_unit_help"},

    // Power
    {127, u"kilo_watt", u"kilo_watt_help"},
    {129, u"horsepower", u"horsepower_help"},
    {140, u"mega_calorie_per_hour", u"mega_calorie_per_hour_help"},
    {141, u"mega_joule_per_hour", u"mega_joule_per_hour_help"},
    {142, u"british_thermal_unit_per_hour", u"british_thermal_unit_per_hour_help"},

    // Angular velocity
    {117, u"deg_s", u"degrees_per_second_help"},
    {118, u"rev_s", u"revolutions_per_second_help"},
    {119, u"rpm", u"revolutions_per_minute_help"},

    // Other quantities
    {38, u"Hz", u"hertz_help"},
    {56, u"uMho", u"microsiemens_help"},
    {57, u"Percent", u"percent_help"},
    {59, u"pH", u"pH_help"},
    {66, u"mSiemen_cm", u"milli_siemens_per_centimeter_help"},
    {67, u"uSiemen_cm", u"micro_siemens_per_centimeter_help"},
    {68, u"newton", u"newton_help"},
    {101, u"degBrix", u"degrees_brix_help"},
    {105, u"Percent_sol_wt", u"percent_solids_per_weight_help"},
    {106, u"Percent_sol_vol", u"percent_solids_per_volume_help"},
    {107, u"degBall", u"degrees_balling_help"},
    {108, u"proof_vol", u"proof_per_volume_help"},
    {109, u"proof_mass", u"proof_per_mass_help"},
    {139, u"parts_per_million", u"parts_per_million_help"},
    {143, u"degrees", u"degrees_help"},
    {144, u"radian", u"radian_help"},
    {148, u"percent_consistency", u"percent_consistency_help"},
    {149, u"volume_percent", u"volume_percent_help"},
    {150, u"percent_StmQual", u"percent_steam_quality_help"},
    {151, u"Ftin16"},
    {152, u"CuFt_lb", u"cubic_feet_per_pound_help"},
    {153, u"pico_farads", u"picofarads_help"},
    {154, u"ml_l", u"ml_l_help"},
    {155, u"ul_l", u"ul_l_help"},
    {160, u"Percent_plato", u"percent_plato_help"},
    {161, u"percent_lel", u"percent_lel_help"},
    {169, u"ppb", u"ppb_help"},

    // Codes that every table has
    {250, u"not_used"},
    {251, u"none"},
    {252, u"unknown"},
    {253, u"special"},
};
