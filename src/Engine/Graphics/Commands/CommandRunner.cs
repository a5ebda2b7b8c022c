/*
 * Replays a command buffer in recorded order, turning each command into calls on the targets,
 * render state, shader globals and drawing classes. Mesh draws go on to DirectDraws, and kinds
 * without a case here to ComputeRunner. A command's numbers arrive as one span of floats whose
 * meaning depends on its kind. Colour targets take several commands: each AddColorTarget appends
 * to a shared static list, and the next SetTargets binds and empties it, so the additions must
 * come first.
 */
using System.Runtime.InteropServices;

namespace Engine.Graphics;

/// <summary>Executes the commands of a command buffer.</summary>
internal static class CommandRunner
{
    /// <summary>
    /// An entry is null where the source isn't a RenderTexture, so the later targets keep their
    /// positions.
    /// </summary>
    private static readonly List<RenderTexture?> colors = [];

    public static void Run(CommandBuffer list)
    {
        foreach (ref readonly var command in list.Commands) Run(command, list.NumbersOf(command));
    }

    private static void Run(in CommandBuffer.Command command, ReadOnlySpan<float> numbers)
    {
        switch (command.Kind)
        {
            case CommandKind.GetTemporary:
                Targets.GetTemporary(command.Id, command.Description, (TextureFilter)command.First);
                break;
            case CommandKind.ReleaseTemporary:
                Targets.ReleaseTemporary(command.Id);
                break;
            case CommandKind.AddColorTarget:
                colors.Add(Targets.Find(command.Source) as RenderTexture);
                break;
            case CommandKind.SetTargets:
                SetTargets(command);
                break;
            case CommandKind.Clear:
                Targets.Clear(command.First != 0, command.Second != 0, new Color(numbers[0], numbers[1], numbers[2], numbers[3]), numbers[4]);
                break;
            case CommandKind.SetViewport:
                // The casts cut off fractions: 10.9 becomes 10.
                RenderState.SetViewport((int)numbers[0], (int)numbers[1], (int)numbers[2], (int)numbers[3]);
                break;
            case CommandKind.SetScissor:
                RenderState.SetScissor((int)numbers[0], (int)numbers[1], (int)numbers[2], (int)numbers[3]);
                break;
            case CommandKind.DisableScissor:
                RenderState.DisableScissor();
                break;
            case CommandKind.SetMatrices:
                // Reinterprets the floats in place, 16 to a matrix, so this needs 32 numbers: the
                // view first, then the projection.
                var matrices = MemoryMarshal.Cast<float, Matrix4x4>(numbers);
                Drawing.SetView(matrices[0], matrices[1]);
                break;
            case CommandKind.SetInvertedCulling:
                Drawing.InvertCulling = command.Flag;
                break;
            case CommandKind.Blit:
                Blitter.Blit(Targets.Find(command.Source), Targets.Find(command.Target) as RenderTexture, command.Material, command.First);
                break;
            case CommandKind.Show:
                if (Targets.Find(command.Source) is not RenderTexture picture) break;
                var area = new Rect(numbers[0], numbers[1], numbers[2], numbers[3]);
                Blitter.Show(picture, new Rect(0, 0, picture.Width, picture.Height), Targets.Find(command.Target) as RenderTexture, area);
                break;
            case CommandKind.GenerateMips:
                (Targets.Find(command.Source) as RenderTexture)?.MarkDrawn();
                break;
            case CommandKind.SetGlobalNumbers:
                ShaderGlobals.Values.SetNumbers(command.Id, command.ValueKind, numbers);
                break;
            case CommandKind.SetGlobalTexture:
                ShaderGlobals.SetTexture(command.Id, Targets.Find(command.Source));
                break;
            case CommandKind.SetGlobalBuffer:
                ShaderGlobals.SetBuffer(command.Id, command.Buffer);
                break;
            case CommandKind.SetKeyword:
                ShaderGlobals.SetKeyword((string)command.Subject!, command.Flag);
                break;
            // Each 16 numbers are one instance's matrix, so 48 draw three. DrawIndirect ignores
            // them and uses a single identity matrix.
            case CommandKind.DrawMesh or CommandKind.DrawInstanced or CommandKind.DrawIndirect:
                DirectDraws.Draw(command, MemoryMarshal.Cast<float, Matrix4x4>(numbers));
                break;
            default:
                ComputeRunner.Run(command, numbers);
                break;
        }
    }

    /// <summary>
    /// Bind(null) is chosen when no colour target is usable and the source finds nothing. An empty
    /// list counts too, since TrueForAll is true for it.
    /// </summary>
    private static void SetTargets(in CommandBuffer.Command command)
    {
        // The window's colour buffer can't be combined with another depth buffer.
        if (colors.TrueForAll(static color => !color) && Targets.Find(command.Source) is null) Targets.Bind(null);
        else Targets.Bind(CollectionsMarshal.AsSpan(colors), Targets.Find(command.Source) as RenderTexture);
        // Cleared only after Bind, which reads the list's own storage through the span; left
        // filled, the list would add these targets to the next SetTargets.
        colors.Clear();
        // Four flags, one bit each: 5 passes true, false, true, false.
        int unused = command.First;
        Targets.Discard((unused & 1) != 0, (unused & 2) != 0, (unused & 4) != 0, (unused & 8) != 0);
    }
}
