/*
 * Tests the two buffers of the network code against simple expectations. A seeded random run keeps
 * a ring buffer and an ordinary queue in step, and compares their content and size. The pool test
 * empties the static pool, so it has to return its buffers at the end for other users.
 */
using KX.Network;

namespace Client.Tests.Networking;

public sealed class BufferTests
{
    [Fact]
    public void A_ring_buffer_returns_bytes_in_order_after_random_writes_and_reads()
    {
        var ring = new CircularBuffer(16);
        var expected = new Queue<byte>();
        var random = new Random(1);
        byte[] written = new byte[16], read = new byte[16], peeked = new byte[16];
        int refused = 0;
        for (int i = 0; i < 100_000; i++)
        {
            random.NextBytes(written);
            int count = random.Next(17), space = ring.GetSpace();
            Assert.Equal(count <= space, ring.Write(written, count));
            if (count > space) refused++;
            else foreach (byte one in written.AsSpan(0, count)) expected.Enqueue(one);

            count = random.Next(17);
            ring.GetBuffFromAndLen(peeked, Math.Min(count, expected.Count));
            bool isEnough = count <= expected.Count;
            Assert.Equal(isEnough, ring.Read(read, count));
            // Peek runs before Dequeue and yields the same byte, so one comparison covers the
            // peeked and the consumed copy. After a refused read nothing is dequeued, and the size
            // check shows that the ring kept its bytes too.
            for (int at = 0; isEnough && at < count; at++) Assert.Equal((expected.Peek(), expected.Dequeue()), (peeked[at], read[at]));
            Assert.Equal(expected.Count, ring.GetSize());
        }

        Assert.InRange(refused, 1, 90_000);
    }

    [Fact]
    public void The_buffer_pool_rents_the_smallest_sufficient_buffer_even_after_invalid_returns()
    {
        var taken = new List<byte[]>();
        while (BufferHelper.GetBuffer(33) is { } buffer) taken.Add(buffer);
        Assert.Equal([(64, 128), (128, 64), (256, 32), (512, 16), (1024, 8), (2048, 4)], taken.CountBy(static buffer => buffer.Length).Select(static size => (size.Key, size.Value)));

        BufferHelper.ReleaseBuffer(taken[^1]);
        // Returning the same array twice, or a foreign array of a matching size, must not add a
        // buffer: one request for 1025 bytes succeeds and the next gets null.
        BufferHelper.ReleaseBuffer(taken[^1]);
        BufferHelper.ReleaseBuffer(new byte[2048]);
        Assert.Same(taken[^1], BufferHelper.GetBuffer(1025));
        Assert.Null(BufferHelper.GetBuffer(1025));
        foreach (byte[] buffer in taken) BufferHelper.ReleaseBuffer(buffer);
    }
}
