-- The panel makes itself.

return require "makers.side"
