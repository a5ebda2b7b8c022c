namespace Nimbrel.Serix;

/// <summary>Sizes in the type-length-value (TLV) format, in bytes.</summary>
public static class SerixTLV
{
    public const int TLV_MSG_MAGIC_SIZE = 1;
    public const int TLV_MSG_MIN_SIZE = 5;
}

/// <summary>The encoding of a field's value, which determines its length.</summary>
public enum SerixTLVTypeId
{
    SERIX_TYPE_ID_VARINT = 0,
    SERIX_TYPE_ID_1_BYTE = 1,
    SERIX_TYPE_ID_2_BYTE = 2,
    SERIX_TYPE_ID_4_BYTE = 3,
    SERIX_TYPE_ID_8_BYTE = 4,
    SERIX_TYPE_ID_LENGTH_DELIMITED = 5,
}
