-- Parts of the interface that are kept ready: { fullPath = "…", preloadAmount = 1, limitAmount = 100 }.

return {}
