-- What the team decides about the client.

return {
  clientDebug = false,
  disableRagdoll = false,
  enableUIPanelOpenTimeCheck = false,
}
