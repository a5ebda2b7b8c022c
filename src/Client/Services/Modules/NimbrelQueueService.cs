/*
 * Connects the login queue of a full server to the scripts. The login module calls Init each time
 * a session begins, and joining, leaving and the per-frame update do nothing until that has
 * succeeded. The two callbacks turn the service's events into small records, which Send serializes
 * to JSON and passes on as messages.
 */
using System.Text.Json;
using KX.Const;
using KX.Utility;
using Nimbrel;
using Nimbrel.Vantkit;

namespace VantkitVelmora;

/// <summary>The login queue of a full server. It notifies the scripts of the player's position and the waiting time.</summary>
public sealed class NimbrelQueueService : VantkitModuleBase
{
    private const int AccountKitTokens = 4096;

    private IQueueService? queueService;
    /// <summary>
    /// Holds the outcome of the latest Init, so a failed one after a new login turns the queue
    /// calls off again.
    /// </summary>
    private bool inited;
    /// <summary>
    /// Kept from the last join, because the finish message takes its zone from here; without a join
    /// it reports "1".
    /// </summary>
    private string mZoneid = "1";

    public void Init(VantkitLoginRet result)
    {
        // Init runs again at each successful login. Creating and subscribing only once keeps the
        // scripts from receiving each message twice.
        if (queueService is null)
        {
            queueService = QueueServiceFactory.CreateInstance();
            queueService.QueueStatusEvent += OnQueueStatusCallback;
            queueService.QueueFinishedEvent += OnQueueFinishedCallback;
        }

        // Runs on every call, so that the service gets the account and token of the newest login.
        inited = queueService.Initialize(new QueueInitInfo
        {
            Url = $"tcp://{ClientSettings.Current.QueueHost}:8088",
            AppId = $"{ClientSettings.Current.CloudGameId}",
            OpenId = result.OpenId ?? "",
            Token = result.Token ?? "",
            AuthType = AccountKitTokens,
            Channel = (ChannelType)result.ChannelId,
        });
        GameLog.Log($"NimbrelQueueService--inited--{inited}");
    }

    public void JoinQueueServer(string zoneId, string queflag)
    {
        if (!inited) return;
        GameLog.Log($"--NimbrelQueueService-JoinQueueServer-zoneId-{zoneId}---queflag--{queflag}");
        // Stored before the call, so that a finish event raised during it would already carry the
        // new zone.
        mZoneid = zoneId;
        queueService!.JoinQueue(zoneId, queflag);
    }

    public void ExitQueueServer()
    {
        if (inited) queueService!.ExitQueue();
    }

    /// <summary>Updates the login queue. Has to be called every frame.</summary>
    public void QueueUpdate()
    {
        if (inited) queueService!.Update();
    }

    protected override void UnregisterLoginObserver()
    {
        // Init does the subscribing, so before its first call there is nothing to remove.
        if (queueService is null) return;
        queueService.QueueStatusEvent -= OnQueueStatusCallback;
        queueService.QueueFinishedEvent -= OnQueueFinishedCallback;
    }

    private void OnQueueStatusCallback(Result result, QueueStatusInfo status)
    {
        GameLog.Log($"NimbrelQueueService--statusInfo--curPosition:{status.CurPosition}---EstimatedTime---{status.EstimatedTime}---Type---{status.Type}");
        // Other status types, and failed results, are logged but not sent.
        if (status.Type == QueueStatusType.JoinQueue && result.IsSuccess)
            Send("SDK_QUEUE_SERVER_DATA", new QueueStateData(status.CurPosition, status.EstimatedTime));
    }

    private void OnQueueFinishedCallback(Result result, QueueFinishedInfo info)
    {
        GameLog.Log($"NimbrelQueueService-finish-Token-{Secrets.Mask(info.Token)}--JoinTime-{info.JoinTime}--PassTime--{info.PassTime}");
        GameLog.Log($"--NimbrelQueueService-result--{result}");
        // Exactly one of token and code is filled in by this method: a failure in zone "7" gives
        // zoneid "7", queueCode "-1" and empty token and times.
        Send("SDK_QUEUE_SERVER_FINISH", result.IsSuccess
            ? new QueueFinishData(info.Token, mZoneid, info.JoinTime, info.PassTime, "")
            : new QueueFinishData("", mZoneid, "", "", "-1"));
    }

    private void Send<T>(string message, T data)
    {
        // Only the log gets the masked text; the scripts need the complete JSON, including the
        // token.
        string json = JsonSerializer.Serialize(data);
        GameLog.Log($"--NimbrelQueueService--QueueStateData-dataJson:{Secrets.MaskFields(json)}");
        facade.SendMessageCommand(message, json);
    }

    // The player's position in the queue, and the estimated waiting time in seconds. Scripts read the values by these names.
    private sealed record QueueStateData(int curPosition, int estimatedTime);

    /// <summary>
    /// The parameter names become the JSON keys, so renaming one changes the message.
    /// </summary>
    private sealed record QueueFinishData(string queueToken, string zoneid, string jointime, string passtime, string queueCode);
}
