using System.Net;

namespace Engine.Platform;

/// <summary>A request body that reports its upload progress after each part, so that a slow upload can be told from a stalled one.</summary>
internal sealed class ReportingContent : HttpContent
{
    private readonly HttpContent body;
    private readonly Action sent;

    public ReportingContent(HttpContent body, Action sent)
    {
        (this.body, this.sent) = (body, sent);
        foreach (var (name, values) in body.Headers.NonValidated) Headers.TryAddWithoutValidation(name, values);
    }

    protected override Task SerializeToStreamAsync(Stream stream, TransportContext? context) => SerializeToStreamAsync(stream, context, default);

    protected override async Task SerializeToStreamAsync(Stream stream, TransportContext? context, CancellationToken cancellationToken)
    {
        var source = await body.ReadAsStreamAsync(cancellationToken);
        // A redirected request sends its body again.
        source.Position = 0;
        byte[] buffer = new byte[64 * 1024];
        while (await source.ReadAsync(buffer, cancellationToken) is > 0 and var count)
        {
            await stream.WriteAsync(buffer.AsMemory(0, count), cancellationToken);
            sent();
        }
    }

    protected override bool TryComputeLength(out long length)
    {
        length = body.Headers.ContentLength ?? -1;
        return length >= 0;
    }
}
