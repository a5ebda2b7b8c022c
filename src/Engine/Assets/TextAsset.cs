using System.Text;

namespace Engine.Assets;

/// <summary>A text or any other file, stored unchanged.</summary>
[Exposed]
public sealed class TextAsset(byte[] bytes) : EngineObject
{
    private string? text;

    [Exposed] public byte[] Bytes => bytes;

    /// <summary>The content decoded as UTF-8, without a byte order mark.</summary>
    [Exposed] public string Text => text ??= Encoding.UTF8.GetString(bytes).TrimStart('\uFEFF');

    public override long MemoryEstimate => bytes.Length + (2L * (text?.Length ?? 0));
}
