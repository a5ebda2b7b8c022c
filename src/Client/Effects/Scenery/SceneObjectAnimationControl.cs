using Engine.Animation;

namespace Framework
{
    /// <summary>Sets the playback speed of its object's animation clips, once before its first frame.</summary>
    public class SceneObjectAnimationControl : Behaviour
    {
        public float speed = 0.2f;

        protected override void OnFirstFrame()
        {
            foreach (var state in GetComponent<ClipPlayer>().OrNull()?.States ?? []) state.Speed = speed;
        }
    }

    /// <summary>A marker component for terrain with painted water. Has no function in the client.</summary>
    public class SceneTerrainWaterPainter : Behaviour;
}

namespace Assets.Scripts.Frameworks.Game
{
    /// <summary>Sets the playback speed of the animation that rocks a ship.</summary>
    public class ShipAnimation : Framework.SceneObjectAnimationControl
    {
        public ShipAnimation() => speed = 0.5f;
    }
}
