using Startup;

namespace KX.Manager;

/// <summary>Fetches a list of files. It succeeds only with one that the publisher signed.</summary>
internal sealed class PublishedListRequest(string url, float waitContinuedTime) : AsyncRequest
{
    private Task<SignedList?>? answer;

    /// <summary>Null until it is there.</summary>
    public SignedList? List { get; private set; }

    /// <summary>The server has none.</summary>
    public bool IsMissing => answer is { IsCompletedSuccessfully: true, Result: null };

    public override void OnStart() => answer = SignedList.Fetch(url, waitContinuedTime);

    public override void OnUpdate()
    {
        if (HasEnded || answer is not { IsCompleted: true }) return;
        List = answer.IsCompletedSuccessfully ? answer.Result : null;
        if (List is not null) Succeed();
        else Fail(answer.Exception?.InnerException?.Message ?? $"There is no {Secrets.WithoutQuery(url)}.");
    }
}
