namespace Nimbrel;

/// <summary>An authentication token of the player.</summary>
public class Token : CorvaleBufferBase
{
    public TokenType Type;
    public string Value = "";
    public long Expire;

    protected override void Exchange(CorvaleFields fields)
    {
        fields.PassEnum(ref Type);
        fields.Pass(ref Value);
        fields.Pass(ref Expire);
    }
}
