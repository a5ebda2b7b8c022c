namespace KX.Game;

/// <summary>How near the camera is to the hero's face.</summary>
public enum NearModeStep
{
    ToStepOne = 0,
    StepOne = 1,
    OneToTwo = 2,
    StepTwo = 3,
    StepThree = 4,
}
