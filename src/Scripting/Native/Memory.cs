using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Scripting.Native;

/// <summary>The allocator of one Lua state, with a memory limit for its scripts.</summary>
/// <remarks>
/// Most allocations of Lua are small and short-lived, so small blocks are kept in free lists by size and reused. All memory
/// can be freed at once, without closing the Lua state.
/// </remarks>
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

    /// <summary>The running Lua thread. Only allocations by its scripts can be refused.</summary>
    public nint Running
    {
        get => pool->Running;
        set => pool->Running = value;
    }

    /// <summary>Set while <see cref="StackSampler"/> creates a stack trace, which may exceed the memory limit.</summary>
    public bool IsLimitSuspended
    {
        get => pool->IsLimitSuspended;
        set => pool->IsLimitSuspended = value;
    }

    public nint CreateState() => Lua.NewState((nint)(delegate* unmanaged[Cdecl]<Pool*, void*, nuint, nuint, void*>)&Allocate, (nint)pool);

    public void Dispose()
    {
        while (pool->Blocks != null) Release(pool, pool->Blocks + 1);
        NativeMemory.Free(pool);
    }

    /// <summary>Allocates, resizes or frees a block: the allocator function that Lua calls.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void* Allocate(Pool* pool, void* block, nuint before, nuint after)
    {
        // For a new block, Lua passes its type in place of the old size.
        if (block == null) before = 0;
        long used = pool->Used + (long)after - (long)before;
        if (after > before && used > pool->Most && !pool->IsLimitSuspended && Frame.IsKnown && Frame.IsScript(pool->Running)) return null;

        void* result = block == null ? Take(pool, after) : Change(pool, block, before, after);
        if (result != null || after == 0) pool->Used = used;
        return result;
    }

    private static void* Change(Pool* pool, void* block, nuint before, nuint after)
    {
        if (before > LargestSmall && after > LargestSmall) return AllocateLarge(pool, block, after);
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
        if (size > LargestSmall) return AllocateLarge(pool, null, size);
        var free = (Free*)pool->FreeBlocks[Class(size)];
        if (free == null && (free = Split(pool, Class(size))) == null) return null;
        pool->FreeBlocks[Class(size)] = (nint)free->Next;
        return free;
    }

    private static void Give(Pool* pool, void* block, nuint size)
    {
        if (size > LargestSmall)
        {
            Release(pool, (Block*)block);
            return;
        }

        ((Free*)block)->Next = (Free*)pool->FreeBlocks[Class(size)];
        pool->FreeBlocks[Class(size)] = (nint)block;
    }

    /// <summary>Splits a new chunk into blocks of one size and returns the first.</summary>
    /// <param name="sizeClass">The size of a block, in steps of <see cref="Step"/> bytes.</param>
    private static Free* Split(Pool* pool, int sizeClass)
    {
        byte* first = (byte*)AllocateLarge(pool, null, ChunkSize), last = first;
        if (first == null) return null;

        int size = sizeClass * Step;
        for (; last + 2 * size <= first + ChunkSize; last += size) ((Free*)last)->Next = (Free*)(last + size);
        ((Free*)last)->Next = null;
        return (Free*)first;
    }

    /// <summary>Allocates or resizes a large block with the system's allocator. A header in front of it links it with the other blocks.</summary>
    private static void* AllocateLarge(Pool* pool, void* old, nuint size)
    {
        Block* block;
        try
        {
            block = (Block*)NativeMemory.Realloc(old == null ? null : (Block*)old - 1, size + (nuint)sizeof(Block));
        }
        catch (OutOfMemoryException)
        {
            return null;
        }

        if (old == null)
        {
            block->Next = pool->Blocks;
            block->Previous = null;
        }

        if (block->Next != null) block->Next->Previous = block;
        if (block->Previous != null) block->Previous->Next = block;
        else pool->Blocks = block;
        return block + 1;
    }

    private static void Release(Pool* pool, Block* content)
    {
        var block = content - 1;
        if (block->Next != null) block->Next->Previous = block->Previous;
        if (block->Previous != null) block->Previous->Next = block->Next;
        else pool->Blocks = block->Next;
        NativeMemory.Free(block);
    }

    private static int Class(nuint size) => (int)((size + Step - 1) / Step);

    private struct Free
    {
        public Free* Next;
    }

    private struct Block
    {
        public Block* Next;
        public Block* Previous;
    }

    private struct Pool
    {
        public long Used;
        public long Most;
        public nint Running;
        public bool IsLimitSuspended;
        public Block* Blocks;
        public fixed long FreeBlocks[LargestSmall / Step + 1];
    }
}
