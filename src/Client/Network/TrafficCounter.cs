using KX.Utility;

namespace KX.Network;

/// <summary>Counts the bytes on the wire and those of the messages in them, and writes a line for each frame if it shall.</summary>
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
