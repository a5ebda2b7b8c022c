-- Which class of the client each kind of entity is. Its template is adapter/actors/KIND.prefab.

return {
  entityTypes = {
    MainPlayer = "KX.Entites.EntityMainPlayer",
    Player = "KX.Entites.EntityPlayer",
    Mount = "KX.Entites.EntityMount",
    Monster = "KX.Entites.EntityMonster",
    GrassMonster = "KX.Entites.EntityGrassMonster",
    MonsterLeader = "KX.Entites.EntityMonsterLeader",
    ClientEntity = "KX.Entites.EntityClientEntity",
    Creation = "KX.Entites.EntityCreation",
    Flag = "KX.Entites.EntityFlag",
    Door = "KX.Entites.EntityDoor",
    Portal = "KX.Entites.EntityPortal",
    RangeWall = "KX.Entites.EntityRangeWall",
    Terrace = "KX.Entites.EntityTerrace",
  },
}
