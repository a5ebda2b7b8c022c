using Addons.Springs;
using KX.Utility;

namespace KX.Game;

/// <summary>A chain of spring bones. The <see cref="SpringBoneContainer"/> of its character enables it.</summary>
/// <remarks>Added to the chain's first bone. Chains of a character part are copied to the skeleton's bones of the same name.</remarks>
public sealed class SpringBoneEx : SpringBone
{
    public SpringBoneEx() => Enabled = false;

    /// <summary>The number of bones in the chain, without the last one. Side branches may swing too, but aren't counted.</summary>
    public int SpringBonesCount
    {
        get
        {
            int links = 0;
            for (var bone = Root.OrNull(); bone is { ChildCount: > 0 }; bone = bone.GetChild(0)) links++;
            return links;
        }
    }

    /// <summary>
    /// Copies the settings of another chain to this object's chain. Bones in the settings are replaced by those of the same name below this
    /// object.
    /// </summary>
    public void Copy(SpringBone source)
    {
        Root = Transform;
        (IncludesChildren, UpdateRate, FreezeAxis) = (source.IncludesChildren, source.UpdateRate, source.FreezeAxis);
        (Damping, DampingOverChain) = (source.Damping, source.DampingOverChain);
        (Elasticity, ElasticityOverChain) = (source.Elasticity, source.ElasticityOverChain);
        (Stiffness, StiffnessOverChain) = (source.Stiffness, source.StiffnessOverChain);
        (Inertia, InertiaOverChain) = (source.Inertia, source.InertiaOverChain);
        (Radius, RadiusOverChain) = (source.Radius, source.RadiusOverChain);
        (EndLength, EndOffset, Gravity, Force) = (source.EndLength, source.EndOffset, source.Gravity, source.Force);
        Excluded = [.. source.Excluded.Select(Namesake).OfType<Transform>()];
        (StopsWhenFar, Reference, Distance) = (source.StopsWhenFar, Namesake(source.Reference), source.Distance);
    }

    private Transform? Namesake(Transform? other) => other ? Transform.FindDescendant(other.GameObject.Name) : null;
}
