namespace KX.Manager;

/// <summary>Keeps the chat history.</summary>
[Exposed]
public class SQliteManager
{
}
