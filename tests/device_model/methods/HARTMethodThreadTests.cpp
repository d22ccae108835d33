#include "tests/device_model/methods/MethodBodyFixture.h"

#include <thread>

namespace {

/// Leaves the pages to another thread.
class HARTMethodThreadTests : public MethodBodyFixture
{
protected:
    HARTMethodThreadTests() { user.operations = nullptr; }

    template <typename Act>
    void RunBeside(Act act, Body body)
    {
        std::atomic<bool> isOver = false;
        std::jthread frame([&] {
            while (!isOver)
                act(model.GetOperations());
        });
        Run(std::move(body));
        isOver = true;
        frame.join();
    }
};

} // namespace

TEST_F(HARTMethodThreadTests, TakesAnswersOfAnotherThread)
{
    std::size_t sum = 0;
    RunBeside(
        [](IOperations& operations) {
            operations.SetMethodResponse(u"<Response clicked='ok'><Value value='1'/></Response>");
        },
        [&](CHARTBuiltInLibrary& library) {
            for (int i = 0; i < 100; ++i)
                sum += library.SelectFromList(u"Which?", u"This;That");
        });
    EXPECT_EQ(sum, 100);
}

TEST_F(HARTMethodThreadTests, IsCancelledWhileItUndoesItsWork)
{
    RunBeside([](IOperations& operations) { operations.CancelMethod(); },
              [](CHARTBuiltInLibrary& library) {
                  for (int i = 0; i < 20; ++i)
                      library.AddAbortMethod(Undo);
                  library.Acknowledge(u"Go on?");
              });
    EXPECT_EQ(TakeUndoCount(), 20);
}
