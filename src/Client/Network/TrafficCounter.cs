using KX.Utility;

namespace KX.Network;

/// <summary>Counts sent and received bytes, before and after compression and encryption, and optionally logs the sizes of every frame.</summary>
internal sealed class TrafficCounter(bool isShowLog)
{
    private long sendA, sendB, receiveA, receiveB;

    public void Sent(int origin, int after, bool encrpty)
    {
        sendB += origin;
        sendA += after;
        if (isShowLog) GameLog.Log($"send socket origin {origin} after {after}  total origin {sendB} total after {sendA} encrpty {encrpty}");
    }

    public void Received(int origin, int after, int compress, int encrypty)
    {
        receiveB += origin;
        receiveA += after;
        if (isShowLog) GameLog.Log($"receive socket origin {origin} after {after}  total origin {receiveB} total after {receiveA} compress {compress} encrypty {encrypty}");
    }
}
