namespace Nimbrel;

/// <summary>A record that crosses to the cloud kit as bytes.</summary>
public abstract class CorvaleBufferBase
{
    public virtual void WriteTo(CorvaleBufferWriter writer) => Exchange(new CorvaleFields(writer));

    public virtual void ReadFrom(CorvaleBufferReader reader) => Exchange(new CorvaleFields(reader));

    /// <summary>Writes what stands ahead of the record's own fields.</summary>
    public virtual void BeforeEncode(CorvaleBufferWriter writer)
    {
    }

    public virtual void BeforeDecode(CorvaleBufferReader reader)
    {
    }

    public bool Encode(out byte[]? buffer)
    {
        var writer = new CorvaleBufferWriter();
        buffer = Encode(writer) ? writer.GetBufferData() : null;
        return buffer is not null;
    }

    public bool Encode(CorvaleBufferWriter? writer) => writer is not null && Succeeds(() =>
    {
        BeforeEncode(writer);
        WriteTo(writer);
    });

    /// <summary>False when the bytes are no such record; some fields may be set then.</summary>
    public bool Decode(byte[]? data) => data is not null && Decode(new CorvaleBufferReader(data));

    public bool Decode(CorvaleBufferReader reader) => Succeeds(() =>
    {
        BeforeDecode(reader);
        ReadFrom(reader);
    });

    /// <summary>Names the record's own fields, in their order.</summary>
    protected virtual void Exchange(CorvaleFields fields)
    {
    }

    private bool Succeeds(Action work)
    {
        try
        {
            work();
            return true;
        }
        catch (Exception exception)
        {
            Log.Error($"{GetType().Name} can't be coded: {exception.Message}");
            return false;
        }
    }
}
