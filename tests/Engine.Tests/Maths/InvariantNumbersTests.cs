/*
 * Pins the text of floats where rounding sets in and where the notation changes: 0.0001 is still
 * written out, 0.00001 has an exponent.
 */
namespace Engine.Tests.Maths;

public sealed class InvariantNumbersTests
{
    [Theory]
    [InlineData(0.1f, "0.1")]
    [InlineData(1f / 3, "0.3333333")]
    [InlineData(0.0001f, "0.0001")]
    [InlineData(0.00001f, "1E-05")]
    [InlineData(1234567f, "1234567")]
    [InlineData(12345678f, "1.234568E+07")]
    public void Floats_are_formatted_with_at_most_seven_significant_digits(float value, string text) => Assert.Equal(text, InvariantNumbers.Text(value));
}
