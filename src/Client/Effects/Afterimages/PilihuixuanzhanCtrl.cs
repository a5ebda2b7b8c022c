namespace KX.Game;

/// <summary>Shows copies of a weapon around its effect, one after the other.</summary>
public class PilihuixuanzhanCtrl : Behaviour
{
    public int modelId;
    [Runtime] public GameObject? weaponGo;
    [Runtime] public bool isOpen;
    [Runtime] public bool isOff;

    public void EnableResetInfo()
    {
    }

    /// <summary>Begins with another weapon, or ends without one.</summary>
    public void Open(int newModelId, GameObject? newWeaponGo) => (modelId, weaponGo, isOpen) = (newWeaponGo ? newModelId : 0, newWeaponGo, newWeaponGo);

    /// <summary>Begins again with the weapon that it has.</summary>
    public void Open2() => isOpen = true;

    public void Close() => isOpen = false;
}
