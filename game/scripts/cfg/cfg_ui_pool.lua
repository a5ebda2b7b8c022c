-- Interface prefabs in the object pool: { fullPath = "…", preloadAmount = 1, limitAmount = 100 }.

return {}
