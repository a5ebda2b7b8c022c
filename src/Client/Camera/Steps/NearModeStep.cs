namespace KX.Game;

/// <summary>The steps of the near mode: a view of the hero's face (one), a view from 3 metres (two), and a free distance (three).</summary>
public enum NearModeStep
{
    ToStepOne = 0,
    StepOne = 1,
    OneToTwo = 2,
    StepTwo = 3,
    StepThree = 4,
}
