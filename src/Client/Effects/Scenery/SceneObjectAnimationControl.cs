using Engine.Animation;

namespace Framework
{
    /// <summary>Sets the speed of an animation in a scene.</summary>
    public class SceneObjectAnimationControl : Behaviour
    {
        public float speed = 0.2f;

        protected override void OnFirstFrame()
        {
            foreach (var state in GetComponent<ClipPlayer>().OrNull()?.States ?? []) state.Speed = speed;
        }
    }

    /// <summary>Marks terrain on which water is painted.</summary>
    public class SceneTerrainWaterPainter : Behaviour;
}

namespace Assets.Scripts.Frameworks.Game
{
    /// <summary>Sets how fast a ship rocks.</summary>
    public class ShipAnimation : Framework.SceneObjectAnimationControl
    {
        public ShipAnimation() => speed = 0.5f;
    }
}
