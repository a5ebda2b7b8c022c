using System.Collections;
using System.Security.Cryptography.X509Certificates;
using KX.Core;

namespace KX.Manager;

/// <summary>Repeats a request until it succeeds. After every failure the player chooses between retry and quit.</summary>
public sealed class ForceSuccessRequest : AsyncRequest
{
    private Func<AsyncRequest> createFunc = null!;
    private Func<AsyncRequest, bool> successFunc = null!;
    private Action<AsyncRequest> calbackFunc = null!;
    private Action<AsyncRequest>? clearFunc;
    private AsyncRequest? request;

    /// <summary>Sets how the request is sent and its answer processed. Has to be called before the start.</summary>
    /// <param name="createFunc">Creates the request, once for each attempt.</param>
    /// <param name="successFunc">Returns whether a finished request succeeded.</param>
    /// <param name="calbackFunc">Processes the answer. An exception in it counts as a failure, too.</param>
    /// <param name="clearFunc">Releases the request after every attempt.</param>
    public void Init(Func<AsyncRequest> createFunc, Func<AsyncRequest, bool> successFunc, Action<AsyncRequest> calbackFunc, Action<AsyncRequest>? clearFunc) =>
        (this.createFunc, this.successFunc, this.calbackFunc, this.clearFunc) = (createFunc, successFunc, calbackFunc, clearFunc);

    public override void OnStart() => Facade.GetManager<AsyncRequestManager>().StartRoutine(StartRequest());

    /// <summary>Shows an error, with a choice between retry and quit.</summary>
    public static void WaitMessageBox(string title, string content, Action onRetry) =>
        MessageBox.Open(MessageBoxInfo.GetMessageInfo(
            title, content,
            Texts.Quit, static box =>
            {
                EngineObject.Destroy(box.GameObject);
                Application.Quit("the player chose it, since a request failed");
            },
            Texts.ConnectAgain, box =>
            {
                EngineObject.Destroy(box.GameObject);
                onRetry();
            }));

    /// <summary>Shows that the server doesn't answer, with a choice between retry and quit.</summary>
    /// <param name="onRetry">Called when the player chooses to retry.</param>
    /// <param name="error">The error, if it is known. One about the date of a certificate adds a hint to check the clock.</param>
    internal static void AskToReconnect(Action onRetry, string error = "")
    {
        // A clock that is wrong makes every certificate look expired, or not valid yet.
        string hint = error.Contains(nameof(X509ChainStatusFlags.NotTimeValid)) ? $"\n{Texts.CheckClock}" : "";
        WaitMessageBox(Texts.Notice, $"{Texts.NoAnswer}{hint}", onRetry);
    }

    private IEnumerator StartRequest()
    {
        if (request is not null) yield break;
        request = createFunc();
        yield return Facade.GetManager<AsyncRequestManager>().StartRequest(request);

        bool succeeded = successFunc(request) && IsTaken(request);
        string error = request.error;
        clearFunc?.Invoke(request);
        request = null;
        if (succeeded)
        {
            Succeed();
            yield break;
        }

        if (error.Length > 0) Log.Warning($"A request to the update server has failed: {error}");
        AskToReconnect(() => Facade.GetManager<AsyncRequestManager>().StartRoutine(StartRequest()), error);
    }

    private bool IsTaken(AsyncRequest answered)
    {
        try
        {
            calbackFunc(answered);
            return true;
        }
        catch (Exception exception)
        {
            Log.Error($"The answer of the update server can't be processed: {exception.Message}");
            return false;
        }
    }
}
