namespace KX.Game;

/// <summary>The steps of the near mode, by the distance from the hero's face.</summary>
public enum NearModeStep
{
    ToStepOne = 0,
    StepOne = 1,
    OneToTwo = 2,
    StepTwo = 3,
    StepThree = 4,
}
