namespace KX.Manager;

/// <summary>A request that completes when the player answers a message box. A routine can wait for it.</summary>
[Exposed]
public class MessageBoxRequest : AsyncRequest
{
    [Exposed] public bool isLeftButtonClicked { get; set; }

    [Exposed] public bool isRightButtonClicked { get; set; }

    /// <summary>Completes the request, even if no button was pressed.</summary>
    [Exposed] public void Resume() => Succeed();

    public override void OnStart() => isLeftButtonClicked = isRightButtonClicked = false;

    /// <summary>Returns the content of a box with one button that completes the request.</summary>
    /// <param name="close">Closes the box after the answer.</param>
    internal MessageBoxInfo CreateInfo(string title, string content, string button, UIAction close) =>
        MessageBoxInfo.GetMessageInfo(title, content, button, box =>
        {
            Resume();
            close(box);
        });

    /// <summary>Returns the content of a box with two buttons that complete the request.</summary>
    /// <param name="close">Closes the box after the answer.</param>
    internal MessageBoxInfo CreateInfo(string title, string content, string left, string right, UIAction close)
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
