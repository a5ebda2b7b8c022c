-- The component in the prefab creates the panel's controls.

return require "makers.side"
