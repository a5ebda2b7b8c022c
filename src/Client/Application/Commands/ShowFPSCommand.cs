using Addons.Overlay;
using KX.Core;
using KX.Manager;

namespace KX.Command;

/// <summary>Shows performance statistics, as the message's number says: 0 none, 1 frame rate and memory, 2 also the hardware.</summary>
public class ShowFPSCommand : ICommand
{
    private static FrameCounter? counter;

    public void Execute(IMessage message)
    {
        int mode = Convert.ToInt32(message.body);
        if (mode == 0)
        {
            if (counter) counter.Enabled = false;
            return;
        }

        if (!counter)
        {
            counter = FrameCounter.AddToScreen();
            counter.WarningLevel = 26;
            counter.CriticalLevel = 20;
            counter.ScriptMemory = static () => GameManager.GetLuaMemory();
        }

        counter.Enabled = true;
        counter.ShowsDevice = mode != 1;
    }
}
