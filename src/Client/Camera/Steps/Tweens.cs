using Scripting;

namespace KX.Game;

/// <summary>Animates the field of view and the yaw, as scripts request.</summary>
internal sealed class Tweens(CameraGoal aim, DialogueView dialogue) : ICameraStep
{
    private Tween lens, turn;

    public void ChangeFieldOfView(LuaTable? table)
    {
        if (table is null) return;
        aim.targetFOV = table.Get("fov", 25f);
        lens = new Tween(table.Get("duration", 0f));
    }

    public void EndFieldOfView() => lens = new Tween(0);

    /// <summary>Starts to turn the camera by "dir" times "angles" degrees in "duration" seconds. It only turns during close-up dialogues.</summary>
    public void ChangeYaw(LuaTable? table)
    {
        if (table is not null) turn = new Tween(table.Get("duration", 0f)) { Change = table.Get("dir", 1f) * table.Get("angles", 0f) };
    }

    public void EndYaw() => turn.Duration = 0;

    /// <summary>Cancels the turn by <see cref="ChangeYaw"/>. Called after a dialogue, so that it doesn't continue in the next one.</summary>
    public void CancelYaw() => turn = default;

    public bool Take(ref CameraShot shot, in CameraFrame frame)
    {
        if (lens.Advance(frame.Seconds, shot.FieldOfView)) shot.FieldOfView = Mathx.Lerp(lens.Start, aim.targetFOV, lens.Progress);
        if (!dialogue.isInCloseUpDialog) return false;
        var (angles, place) = (Mathx.ToEuler(shot.Rotation), shot.Place);
        if (!turn.Advance(frame.Seconds, angles.Y)) return false;
        shot.Rotation = Mathx.Euler(angles.X, turn.Start + (turn.Change * turn.Progress), 0);
        shot.Stand(place);
        return false;
    }

    /// <summary>The duration and progress of one animation of the camera, and the value from which it started.</summary>
    private struct Tween(float duration)
    {
        private bool isOn = true;
        private bool hasStart;
        private float time;

        public float Duration = duration;
        public float Change;
        public float Start;

        public readonly float Progress => time < Duration ? time / Duration : 1;

        /// <summary>Advances the animation. Returns whether its value must be applied in this frame; false after its end.</summary>
        /// <param name="now">The current value, from which the animation starts in its first frame.</param>
        public bool Advance(float seconds, float now)
        {
            if (!isOn) return false;
            if (!hasStart) (hasStart, Start) = (true, now);
            time += seconds;
            isOn = time < Duration;
            return true;
        }
    }
}
