using System.Diagnostics;
using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>A range of a buffer on the GPU, in bytes.</summary>
internal readonly record struct BufferSlice(uint Buffer, int Offset, int Size);

/// <summary>A ring of GPU memory for data that changes in every frame. Memory is reused once the GPU has finished reading it.</summary>
/// <remarks>Consists of persistently mapped pages. Those of each frame are reused when the frame's fence is signalled.</remarks>
internal static unsafe class StreamBuffer
{
    private const int PageSize = 4 << 20;

    /// <summary>The maximum number of frames that the GPU may lag behind. Beyond that, the game waits for it, to limit the input latency.</summary>
    private const int MaxFramesAhead = 3;

    private const int FramesBetweenLooks = 300;

    private sealed record Page(GlHandle Buffer, nint Memory, int Size);

    private static readonly List<Page> filled = [];
    private static readonly List<Page> free = [];

    /// <summary>The pages that the GPU may still be reading, oldest first.</summary>
    private static readonly Queue<Page> pending = new();

    /// <summary>The fence of each frame, and the number of its pages in <see cref="pending"/>.</summary>
    private static readonly Queue<(nint Fence, int Pages)> frames = new();
    private static Page? open;
    private static int used;

    /// <summary>The number of pages that the last frame used; 0 once its fence is set.</summary>
    private static int unfenced;

    /// <summary>The smallest number of free pages at the end of a frame since the last check. That many can be released.</summary>
    private static int minFreePages = int.MaxValue;
    private static int nextLook = FramesBetweenLooks;

    /// <summary>Allocates memory for an array of records, valid within this frame. A draw call can address them by index.</summary>
    /// <param name="address">Where the caller writes the records.</param>
    public static BufferSlice TakeRecords<T>(int count, out nint address) where T : unmanaged => Take(count * sizeof(T), out address, sizeof(T));

    public static BufferSlice TakeObjects(int count, out Span<ObjectRecord> objects)
    {
        var slice = TakeRecords<ObjectRecord>(count, out nint address);
        objects = new Span<ObjectRecord>((void*)address, count);
        return slice;
    }

    /// <summary>Allocates memory that is valid within this frame, to be written through <paramref name="memory"/>.</summary>
    public static BufferSlice Take(int size, out Span<byte> memory)
    {
        var slice = Take(size, out nint address);
        memory = new Span<byte>((void*)address, size);
        return slice;
    }

    public static BufferSlice Take(int size, out nint address) => Take(size, out address, GraphicsDevice.UniformAlignment);

    private static BufferSlice Take(int size, out nint address, int alignment)
    {
        int start = (used + alignment - 1) / alignment * alignment;
        if (open is null || start + size > open.Size)
        {
            if (open is not null) filled.Add(open);
            else ReclaimPages();
            open = Open(size);
            start = 0;
        }

        Debug.Assert(size >= 0 && start + size <= open.Size, "The slice lies within its page.");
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

    /// <summary>Ends the frame: its memory is reused once the GPU has finished reading it.</summary>
    public static void EndFrame()
    {
        if (open is not null) filled.Add(open);
        else ReclaimPages();
        open = null;
        used = 0;
        minFreePages = Math.Min(minFreePages, free.Count);
        foreach (var page in filled) pending.Enqueue(page);
        unfenced = filled.Count;
        filled.Clear();
        if (--nextLook == 0) FreeUnusedPages();
    }

    /// <summary>Sets the fence of the last frame, and reclaims pages that the GPU has finished with.</summary>
    /// <remarks>Runs just before the game draws again: a driver with its own thread answers only after all previous commands.</remarks>
    private static void ReclaimPages()
    {
        if (unfenced > 0) frames.Enqueue((GraphicsDevice.Gl.FenceSync(SyncCondition.SyncGpuCommandsComplete, SyncBehaviorFlags.None), unfenced));
        unfenced = 0;
        while (frames.Count > 0 && IsDrawn(frames.Peek().Fence, wait: frames.Count > MaxFramesAhead)) FreeOldest();
    }

    /// <summary>Frees pages that were never needed since the last check. Loading a scene takes many more than playing.</summary>
    private static void FreeUnusedPages()
    {
        nextLook = FramesBetweenLooks;
        for (int i = 0; i < minFreePages; i++) free[i].Buffer.Free();
        free.RemoveRange(0, minFreePages);
        minFreePages = int.MaxValue;
    }

    private static void FreeOldest()
    {
        var (fence, pages) = frames.Dequeue();
        GraphicsDevice.Gl.DeleteSync(fence);
        for (; pages > 0; pages--) free.Add(pending.Dequeue());
    }

    private static bool IsDrawn(nint fence, bool wait)
    {
        const ulong second = 1_000_000_000;
        var answer = wait
            ? GraphicsDevice.Gl.ClientWaitSync(fence, SyncObjectMask.Bit, second)
            : GraphicsDevice.Gl.ClientWaitSync(fence, 0u, 0ul);
        return answer is GLEnum.AlreadySignaled or GLEnum.ConditionSatisfied;
    }

    private static Page Open(int size)
    {
        for (int i = free.Count - 1; i >= 0; i--)
        {
            if (free[i].Size < size) continue;
            var ready = free[i];
            free.RemoveAt(i);
            return ready;
        }

        return Create((size + PageSize - 1) / PageSize * PageSize);
    }

    private static Page Create(int size)
    {
        const MapBufferAccessMask access = MapBufferAccessMask.WriteBit | MapBufferAccessMask.PersistentBit | MapBufferAccessMask.CoherentBit;
        var gl = GraphicsDevice.Gl;
        uint name = gl.CreateBuffer();
        gl.NamedBufferStorage(name, (nuint)size, null, (BufferStorageMask)access);
        return new Page(new GlHandle(GlKind.Buffer, name), (nint)gl.MapNamedBufferRange(name, 0, (nuint)size, access), size);
    }
}
