using Addons.Springs;
using KX.Utility;

namespace KX.Game;

/// <summary>A string of bones that swings when the <see cref="SpringBoneContainer"/> of its figure lets it.</summary>
/// <remarks>It stands on the bone that it begins with, so that a part of people can bring it along for a bone of that name.</remarks>
public sealed class SpringBoneEx : SpringBone
{
    public SpringBoneEx() => Enabled = false;

    /// <summary>How many bones swing one below the other.</summary>
    public int SpringBonesCount
    {
        get
        {
            int links = 0;
            for (var bone = Root.OrNull(); bone is { ChildCount: > 0 }; bone = bone.GetChild(0)) links++;
            return links;
        }
    }

    /// <summary>Swings from its own bone down, as another one does elsewhere.</summary>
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

    private Transform? Namesake(Transform? other) => other ? Transform.FindNearest(other.GameObject.Name) : null;
}
