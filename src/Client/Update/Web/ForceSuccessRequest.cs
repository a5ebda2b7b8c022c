using System.Collections;
using System.Security.Cryptography.X509Certificates;
using KX.Core;

namespace KX.Manager;

/// <summary>Repeats a request until it succeeds. After every failure the player chooses between trying again and leaving.</summary>
public sealed class ForceSuccessRequest : AsyncRequest
{
    private Func<AsyncRequest> createFunc = null!;
    private Func<AsyncRequest, bool> successFunc = null!;
    private Action<AsyncRequest> calbackFunc = null!;
    private Action<AsyncRequest>? clearFunc;
    private AsyncRequest? request;

    /// <param name="createFunc">Makes the request, anew for each attempt.</param>
    /// <param name="successFunc">Tells whether a finished one succeeded.</param>
    /// <param name="calbackFunc">Takes the answer. One that it can't read is a failure too.</param>
    /// <param name="clearFunc">Releases the request after every attempt.</param>
    public void Init(Func<AsyncRequest> createFunc, Func<AsyncRequest, bool> successFunc, Action<AsyncRequest> calbackFunc, Action<AsyncRequest>? clearFunc) =>
        (this.createFunc, this.successFunc, this.calbackFunc, this.clearFunc) = (createFunc, successFunc, calbackFunc, clearFunc);

    public override void OnStart() => Facade.GetManager<AsyncRequestManager>().StartRoutine(StartRequest());

    /// <summary>Tells the player that the server can't be reached.</summary>
    public static void WaitMessageBox(string title, string content, Action onRetry) =>
        MessageBox.Open(MessageBoxInfo.GetMessageInfo(
            title, content,
            Texts.Quit, static box =>
            {
                EngineObject.Destroy(box.GameObject);
                Application.Quit();
            },
            Texts.ConnectAgain, box =>
            {
                EngineObject.Destroy(box.GameObject);
                onRetry();
            }));

    /// <param name="onRetry">What "try again" does.</param>
    /// <param name="error">What went wrong, if it is known.</param>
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

        if (error.Length > 0) Log.Warning($"The update server: {error}");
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
            Log.Error($"The update server gave an answer that can't be read: {exception.Message}");
            return false;
        }
    }
}
