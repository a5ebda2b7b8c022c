using KX.Core;

namespace KX.Command;

/// <summary>Shows figures over the picture: 0 none, 1 frame rate and memory, 2 the device as well.</summary>
public class ShowFPSCommand : ICommand
{
    public void Execute(IMessage message)
    {
    }
}
