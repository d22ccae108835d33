/*
 * Runs GoogleTest tests that need Qt windows, without a display.
 */
#include "platform/threads/Apartment.h"
#include "platform/window/EventLoop.h"

#include <QApplication>
#include <gmock/gmock.h>

int main(int argumentCount, char** arguments)
{
    // QApplication chooses its platform when constructed, so this must come before.
    qputenv("QT_QPA_PLATFORM", "offscreen");
    testing::InitGoogleMock(&argumentCount, arguments);
    const QApplication application(argumentCount, arguments);
    const Threading::ApartmentScope apartment;
    EventLoop::Join();
    return RUN_ALL_TESTS();
}
