namespace Nimbrel;

/// <summary>A record that is serialized to exchange it with the cloud kit.</summary>
public abstract class CorvaleBufferBase
{
    public virtual void WriteTo(CorvaleBufferWriter writer) => Exchange(new CorvaleFields(writer));

    public virtual void ReadFrom(CorvaleBufferReader reader) => Exchange(new CorvaleFields(reader));

    /// <summary>Writes the data that precedes the record's own fields.</summary>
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

    /// <summary>Reads the record from serialized data. Returns false if the data is null or invalid; some fields may be set then.</summary>
    public bool Decode(byte[]? data) => data is not null && Decode(new CorvaleBufferReader(data));

    public bool Decode(CorvaleBufferReader reader) => Succeeds(() =>
    {
        BeforeDecode(reader);
        ReadFrom(reader);
    });

    /// <summary>Reads or writes the record's own fields, in their order.</summary>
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
            Log.Error($"{GetType().Name} can't be serialized or deserialized: {exception.Message}");
            return false;
        }
    }
}
