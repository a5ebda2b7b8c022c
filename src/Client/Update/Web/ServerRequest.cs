namespace KX.Manager;

/// <summary>A request that runs a task. It succeeds when the task ends without an exception.</summary>
internal sealed class ServerRequest(Func<Task> ask) : AsyncRequest
{
    private Task? answer;

    public bool IsAnswered => answer is { IsCompletedSuccessfully: true };

    public override void OnStart() => answer = ask();

    public override void OnUpdate()
    {
        if (HasEnded || answer is not { IsCompleted: true }) return;
        if (IsAnswered) Succeed();
        else Fail(answer.Exception?.InnerException?.Message ?? "");
    }
}
