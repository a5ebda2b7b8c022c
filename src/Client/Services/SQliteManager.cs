namespace KX.Manager;

/// <summary>The place for the chat history. Nothing keeps one yet.</summary>
[Exposed]
public class SQliteManager
{
}
