namespace KX.Manager;

/// <summary>An answer that the player still owes. A routine waits for it.</summary>
[Exposed]
public class MessageBoxRequest : AsyncRequest
{
    [Exposed] public bool isLeftButtonClicked { get; set; }

    [Exposed] public bool isRightButtonClicked { get; set; }

    /// <summary>The answer is there.</summary>
    [Exposed] public void Resume() => Succeed();

    public override void OnStart() => isLeftButtonClicked = isRightButtonClicked = false;

    /// <summary>Describes a box whose one button answers.</summary>
    /// <param name="close">Takes the box away when it is answered.</param>
    internal MessageBoxInfo Ask(string title, string content, string button, UIAction close) =>
        MessageBoxInfo.GetMessageInfo(title, content, button, box =>
        {
            Resume();
            close(box);
        });

    /// <summary>Describes a box whose two buttons answer.</summary>
    internal MessageBoxInfo Ask(string title, string content, string left, string right, UIAction close)
    {
        return MessageBoxInfo.GetMessageInfo(title, content, left, box => Answer(box, isRight: false), right, box => Answer(box, isRight: true));

        void Answer(KX.Core.UIView box, bool isRight)
        {
            (isLeftButtonClicked, isRightButtonClicked) = (!isRight, isRight);
            Resume();
            close(box);
        }
    }
}
