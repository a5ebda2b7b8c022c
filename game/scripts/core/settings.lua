-- The player's settings, as the client asks for them.

return {
  cameraAutoRotate = true,
  playerMoveByClick = true,
  showCollider = false,
}
