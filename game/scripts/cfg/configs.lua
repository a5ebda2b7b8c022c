-- The client's configuration for developers.

return {
  clientDebug = false,
  disableRagdoll = false,
  enableUIPanelOpenTimeCheck = false,
}
