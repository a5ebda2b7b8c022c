/*
 * Collects form fields and files through chainable calls and builds the request body from them
 * only in ToContent. Each call of that creates new content from the lists, which it leaves
 * unchanged.
 */
using System.Net.Http.Headers;

namespace Engine.Platform;

/// <summary>Form fields and files to send with a <see cref="WebCall"/>: as multipart data if there are files, otherwise URL-encoded.</summary>
public sealed class WebForm
{
    private readonly List<KeyValuePair<string, string>> fields = [];
    private readonly List<(string Name, byte[] Content, string FileName, string ContentType)> files = [];

    public WebForm Add(string name, string value)
    {
        fields.Add(new(name, value));
        return this;
    }

    public WebForm AddFile(string name, byte[] content, string fileName, string contentType = "application/octet-stream")
    {
        // Keeps the array itself, not a copy, so changes made to it before sending reach the body.
        files.Add((name, content, fileName, contentType));
        return this;
    }

    internal HttpContent ToContent()
    {
        if (files.Count == 0) return new FormUrlEncodedContent(fields);
        var parts = new MultipartFormDataContent();
        foreach (var (name, value) in fields) parts.Add(new StringContent(value), name);
        foreach (var (name, content, fileName, contentType) in files)
        {
            var part = new ByteArrayContent(content);
            // Throws a FormatException for a malformed type, so a bad contentType shows up here
            // and not in AddFile.
            part.Headers.ContentType = MediaTypeHeaderValue.Parse(contentType);
            parts.Add(part, name, fileName);
        }

        return parts;
    }
}
