using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Scripting.Native;

/// <summary>The memory of one state, with a limit that scripts can't pass.</summary>
/// <remarks>Most of what Lua asks for is small and soon given back, so small blocks are kept by size and handed out again.</remarks>
internal sealed unsafe class Memory : IDisposable
{
    private const int LargestSmall = 256;
    private const int Step = 16;
    private const int ChunkSize = 64 * 1024;

    private readonly Pool* pool = (Pool*)NativeMemory.AllocZeroed((nuint)sizeof(Pool));

    public Memory(long most) => Most = most;

    public long Most
    {
        get => pool->Most;
        set => pool->Most = value;
    }

    public long Used => pool->Used;

    /// <summary>The thread of Lua that runs; only what itself asks for can be refused.</summary>
    public nint Running
    {
        get => pool->Running;
        set => pool->Running = value;
    }

    public nint CreateState() => Lua.NewState((nint)(delegate* unmanaged[Cdecl]<Pool*, void*, nuint, nuint, void*>)&Allocate, (nint)pool);

    public void Dispose()
    {
        for (var chunk = pool->Chunks; chunk != null;)
        {
            var next = chunk->Next;
            NativeMemory.Free(chunk);
            chunk = next;
        }

        NativeMemory.Free(pool);
    }

    /// <summary>Gives, changes or takes back a block, as Lua asks.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void* Allocate(Pool* pool, void* block, nuint before, nuint after)
    {
        // For a new block Lua tells its kind in place of its size.
        if (block == null) before = 0;
        long used = pool->Used + (long)after - (long)before;
        if (after > before && used > pool->Most && Frame.IsKnown && Frame.IsScript(pool->Running)) return null;

        void* result = block == null ? Take(pool, after) : Change(pool, block, before, after);
        if (result != null || after == 0) pool->Used = used;
        return result;
    }

    private static void* Change(Pool* pool, void* block, nuint before, nuint after)
    {
        if (before > LargestSmall && after > LargestSmall) return Large(block, after);
        if (after > 0 && Class(before) == Class(after)) return block;

        void* moved = after > 0 ? Take(pool, after) : null;
        if (after > 0 && moved == null) return null;
        if (after > 0) Unsafe.CopyBlock(moved, block, (uint)Math.Min(before, after));
        Give(pool, block, before);
        return moved;
    }

    private static void* Take(Pool* pool, nuint size)
    {
        if (size == 0) return null;
        if (size > LargestSmall) return Large(null, size);
        var free = (Free*)pool->FreeBlocks[Class(size)];
        if (free == null && (free = Split(pool, Class(size))) == null) return null;
        pool->FreeBlocks[Class(size)] = (nint)free->Next;
        return free;
    }

    private static void Give(Pool* pool, void* block, nuint size)
    {
        if (size > LargestSmall)
        {
            NativeMemory.Free(block);
            return;
        }

        ((Free*)block)->Next = (Free*)pool->FreeBlocks[Class(size)];
        pool->FreeBlocks[Class(size)] = (nint)block;
    }

    /// <summary>Makes blocks of one size out of a new chunk, and gives the first.</summary>
    private static Free* Split(Pool* pool, int sizeClass)
    {
        var chunk = (Free*)Large(null, ChunkSize);
        if (chunk == null) return null;
        chunk->Next = pool->Chunks;
        pool->Chunks = chunk;

        int size = sizeClass * Step;
        byte* first = (byte*)chunk + Step, last = first;
        for (; last + 2 * size <= (byte*)chunk + ChunkSize; last += size) ((Free*)last)->Next = (Free*)(last + size);
        ((Free*)last)->Next = null;
        return (Free*)first;
    }

    private static void* Large(void* block, nuint size)
    {
        try
        {
            return NativeMemory.Realloc(block, size);
        }
        catch (OutOfMemoryException)
        {
            return null;
        }
    }

    private static int Class(nuint size) => (int)((size + Step - 1) / Step);

    private struct Free
    {
        public Free* Next;
    }

    private struct Pool
    {
        public long Used;
        public long Most;
        public nint Running;
        public Free* Chunks;
        public fixed long FreeBlocks[LargestSmall / Step + 1];
    }
}
