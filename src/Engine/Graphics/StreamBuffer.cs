/*
 * Hands out ranges of mapped OpenGL buffers that callers fill directly through a pointer or span.
 * Take moves an offset through the open page, and when the request doesn't fit, the page joins the
 * filled ones and Open supplies another, reused or new. EndFrame puts a fence behind the filled
 * pages and queues them; Open later returns those whose fence has signalled to the free list. The
 * state is static and has no lock, and EndFrame must come after the draw calls that read the
 * frame's ranges.
 */
using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>A part of a buffer on the device.</summary>
internal readonly record struct BufferSlice(uint Buffer, int Offset, int Size);

/// <summary>Memory for what changes every frame. It is written straight into, and written again only once the device is done with it.</summary>
/// <remarks>Pages are filled from front to back. A frame's pages rest behind a fence until it has been drawn.</remarks>
internal static unsafe class StreamBuffer
{
    private const int PageSize = 4 << 20;

    private sealed class Page(GlHandle buffer, nint memory, int size)
    {
        public readonly GlHandle Buffer = buffer;
        public readonly nint Memory = memory;
        public readonly int Size = size;
        /// <summary>
        /// Set by EndFrame and deleted by Open, so it is valid only while the page is resting.
        /// </summary>
        public nint Fence;
    }

    private static readonly List<Page> filled = [];
    private static readonly Queue<Page> resting = new();
    private static readonly List<Page> free = [];
    private static Page? open;
    private static int used;

    /// <summary>Takes room for one use in this frame.</summary>
    public static BufferSlice Take(int size, out Span<byte> memory)
    {
        var slice = Take(size, out nint address);
        memory = new Span<byte>((void*)address, size);
        return slice;
    }

    public static BufferSlice Take(int size, out nint address)
    {
        // Rounds up to the next multiple of the alignment, which must be a power of two: with 256,
        // a used size of 300 gives (300 + 255) & -256 = 512.
        int start = (used + GraphicsDevice.UniformAlignment - 1) & -GraphicsDevice.UniformAlignment;
        if (open is null || start + size > open.Size)
        {
            if (open is not null) filled.Add(open);
            open = Open(size);
            start = 0;
        }

        used = start + size;
        address = open.Memory + start;
        return new BufferSlice(open.Buffer.Name, start, size);
    }

    public static BufferSlice Write<T>(ReadOnlySpan<T> values) where T : unmanaged
    {
        var slice = Take(values.Length * sizeof(T), out Span<byte> memory);
        System.Runtime.InteropServices.MemoryMarshal.AsBytes(values).CopyTo(memory);
        return slice;
    }

    /// <summary>Everything taken in this frame has been drawn with.</summary>
    public static void EndFrame()
    {
        if (open is not null) filled.Add(open);
        // The open page is closed even if partly empty, because its fence covers the whole page.
        open = null;
        used = 0;
        foreach (var page in filled)
        {
            page.Fence = GraphicsDevice.Gl.FenceSync(SyncCondition.SyncGpuCommandsComplete, SyncBehaviorFlags.None);
            resting.Enqueue(page);
        }

        filled.Clear();
    }

    private static Page Open(int size)
    {
        var gl = GraphicsDevice.Gl;
        // Pages are queued in the order of their fences, so the search can stop at the first one
        // that is still in use.
        while (resting.TryPeek(out var page) && IsDrawn(page))
        {
            resting.Dequeue();
            gl.DeleteSync(page.Fence);
            free.Add(page);
        }

        for (int i = free.Count - 1; i >= 0; i--)
        {
            if (free[i].Size < size) continue;
            var ready = free[i];
            free.RemoveAt(i);
            return ready;
        }

        // Rounds up to whole multiples of PageSize: a request of 5 MiB creates a page of 8 MiB.
        return Create((size + PageSize - 1) / PageSize * PageSize);
    }

    /// <summary>
    /// The timeout of 0 only polls the fence and doesn't wait for it.
    /// </summary>
    private static bool IsDrawn(Page page) =>
        GraphicsDevice.Gl.ClientWaitSync(page.Fence, 0u, 0ul) is GLEnum.AlreadySignaled or GLEnum.ConditionSatisfied;

    private static Page Create(int size)
    {
        // A persistent mapping may stay open while the device reads the buffer, and a coherent one
        // needs no explicit flush after writing. The storage must be created with the same flags
        // that the mapping uses.
        const MapBufferAccessMask access = MapBufferAccessMask.WriteBit | MapBufferAccessMask.PersistentBit | MapBufferAccessMask.CoherentBit;
        var gl = GraphicsDevice.Gl;
        uint name = gl.CreateBuffer();
        gl.NamedBufferStorage(name, (nuint)size, null, (BufferStorageMask)access);
        return new Page(new GlHandle(GlKind.Buffer, name), (nint)gl.MapNamedBufferRange(name, 0, (nuint)size, access), size);
    }
}
