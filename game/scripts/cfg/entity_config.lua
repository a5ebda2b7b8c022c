-- The client's class for each kind of entity. The prefab is adapter/actors/KIND.prefab.

return {
  entityTypes = {
    MainPlayer = "KX.Entites.EntityMainPlayer",
    Player = "KX.Entites.EntityPlayer",
    Mount = "KX.Entites.EntityMount",
    Door = "KX.Entites.EntityDoor",
    Portal = "KX.Entites.EntityPortal",
    Terrace = "KX.Entites.EntityTerrace",
    Monster = "KX.Entites.EntityMonster",
  },
}
