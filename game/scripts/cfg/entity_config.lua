-- Which class of the client each kind of entity is. Its template is adapter/actors/KIND.prefab.

return {
  entityTypes = {
    MainPlayer = "KX.Entites.EntityMainPlayer",
    Player = "KX.Entites.EntityPlayer",
    Mount = "KX.Entites.EntityMount",
    Monster = "KX.Entites.EntityMonster",
  },
}
