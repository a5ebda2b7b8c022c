using Scripting;

namespace KX.Game;

/// <summary>Changes the angle of the lens, or turns, as a script wants it.</summary>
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

    /// <summary>Counts from where the camera looks, in talks only.</summary>
    public void ChangeYaw(LuaTable? table)
    {
        if (table is not null) turn = new Tween(table.Get("duration", 0f)) { Change = table.Get("dir", 1f) * table.Get("angles", 0f) };
    }

    public void EndYaw() => turn.Duration = 0;

    /// <summary>The talk is over, and the next one turns as it wants.</summary>
    public void ForgetYaw() => turn = default;

    public bool Take(ref CameraShot shot, in CameraFrame frame)
    {
        if (lens.Go(frame.Seconds, shot.FieldOfView)) shot.FieldOfView = Mathx.Lerp(lens.Start, aim.targetFOV, lens.Progress);
        if (!dialogue.isInCloseUpDialog) return false;
        var (angles, place) = (Mathx.ToEuler(shot.Rotation), shot.Place);
        if (!turn.Go(frame.Seconds, angles.Y)) return false;
        shot.Rotation = Mathx.Euler(angles.X, turn.Start + (turn.Change * turn.Progress), 0);
        shot.Stand(place);
        return false;
    }

    /// <summary>A change that begins at what its first frame finds.</summary>
    private struct Tween(float duration)
    {
        private bool isOn = true;
        private bool hasStart;
        private float time;

        public float Duration = duration;
        public float Change;
        public float Start;

        public readonly float Progress => time < Duration ? time / Duration : 1;

        /// <summary>Whether there is something to change in this frame.</summary>
        public bool Go(float seconds, float now)
        {
            if (!isOn) return false;
            if (!hasStart) (hasStart, Start) = (true, now);
            time += seconds;
            isOn = time < Duration;
            return true;
        }
    }
}
