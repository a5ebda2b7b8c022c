namespace Engine.Graphics;

/// <summary>A cache of what rendering derives from a material: its uniform block, shader programs and fixed-function state.</summary>
internal sealed class MaterialBinding(Material material)
{
    private PassBinding[] passes = [];
    private Shader? shader;

    /// <summary>The material's uniform block in main memory; <see cref="values"/> is its copy on the GPU for this frame.</summary>
    private byte[] block = [];
    private BufferSlice values;
    private int valuesFrame = -1;
    private (int Values, int Material, int Globals, int Switches) valuesVersion;

    private struct PassBinding
    {
        public ulong Keywords;

        /// <summary>The program for each combination of <see cref="ShaderFeatures"/>; null until it is compiled.</summary>
        public ShaderProgram?[] Programs;
        public FixedState State;
        public int MaterialVersion;
        public int ValuesVersion;
        public int KeywordVersion;
    }

    /// <summary>Returns the shader program of a pass and the fixed-function state to draw with. The program is null if it doesn't compile.</summary>
    /// <param name="needed">The optional parts of the shader that the objects need.</param>
    public ShaderProgram? Prepare(int pass, ShaderFeatures needed, out FixedState state)
    {
        if (shader != material.Shader)
        {
            shader = material.Shader;
            passes = new PassBinding[shader.Passes.Count];
            (valuesFrame, valuesVersion) = (-1, default);
        }

        ref var binding = ref passes[pass];
        if (binding.MaterialVersion != material.Version || binding.KeywordVersion != ShaderGlobals.KeywordVersion)
        {
            ulong keywords = KeywordsOf(shader.Passes[pass]);
            binding.Programs ??= new ShaderProgram?[(int)(ShaderFeatures.AdditionalLights | ShaderFeatures.Opening) + 1];
            if (binding.Keywords != keywords) Array.Clear(binding.Programs);
            binding.Keywords = keywords;
            binding.KeywordVersion = ShaderGlobals.KeywordVersion;
            binding.ValuesVersion = 0;
        }

        if (binding.ValuesVersion != material.Values.Version)
        {
            binding.State = shader.Passes[pass].State.In(material);
            binding.ValuesVersion = material.Values.Version;
        }

        binding.MaterialVersion = material.Version;
        state = binding.State;
        return binding.Programs[(int)needed] ??= shader.Passes[pass].GetProgram(binding.Keywords, needed);
    }

    /// <summary>Returns the material's uniform block on the GPU. Recomputed when something has changed, and copied again in each frame.</summary>
    public BufferSlice Values(int frame)
    {
        var wanted = (material.Values.Version, material.Version, ShaderGlobals.Values.MaterialVersion, GlobalValues.SwitchCount);
        if (valuesFrame == frame && valuesVersion == wanted) return values;
        if (valuesVersion != wanted)
        {
            var layout = material.Shader.Layout;
            if (block.Length != layout.Size) block = new byte[layout.Size];
            layout.Write(material.Values, null, material.KeywordSet, block);
        }

        (valuesFrame, valuesVersion) = (frame, wanted);
        return values = StreamBuffer.Write<byte>(block);
    }

    private ulong KeywordsOf(ShaderPass pass)
    {
        ulong keywords = 0;
        for (int i = 0; i < pass.Variants.Count; i++)
            if (material.KeywordSet.Contains(pass.Variants[i]) || ShaderGlobals.Keywords.Contains(pass.Variants[i])) keywords |= 1ul << i;
        return keywords;
    }
}
