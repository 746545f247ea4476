"""The colours of every paint job and of every driver."""

# name: (main, accent, trim, number)
PAINTS = {
    "Cherry": ("#F2362F", "#FFC928", "#FFFFFF", "1"),
    "Sky": ("#2B9BFF", "#FFFFFF", "#FFC928", "2"),
    "Lime": ("#6FD62A", "#2F3580", "#FFFFFF", "3"),
    "Sun": ("#FFCB1F", "#F2452F", "#2F3580", "4"),
    "Grape": ("#8F4BF2", "#B6F23A", "#FFFFFF", "5"),
    "Tango": ("#FF8419", "#19C8C0", "#FFFFFF", "6"),
    "Candy": ("#FF62B0", "#FFFFFF", "#6FE3FF", "7"),
    "Lagoon": ("#14CDBE", "#FF5A4E", "#FFFFFF", "8"),
    "Snow": ("#F4F6FF", "#F2362F", "#2B6BFF", "9"),
    "Night": ("#2F3AA8", "#FF8419", "#FFFFFF", "0"),
    "Gold": ("#F5B52B", "#2A2540", "#FFF3C4", "V"),
}

# Each kart's paint jobs, its own colour first. Computer drivers never draw the last one.
KART_PAINTS = {
    "Kart": ["Cherry", "Sky", "Lime", "Candy", "Gold"],
    "Hotrod": ["Grape", "Tango", "Night", "Sun", "Gold"],
    "Buggy": ["Lime", "Sun", "Snow", "Lagoon", "Gold"],
    "Sport": ["Sky", "Candy", "Snow", "Grape", "Gold"],
    "Dirt": ["Sun", "Lagoon", "Tango", "Lime", "Gold"],
    "Quad": ["Tango", "Night", "Grape", "Sky", "Gold"],
    "Formula": ["Lagoon", "Cherry", "Night", "Candy", "Gold"],
    "Rocket": ["Snow", "Candy", "Sky", "Sun", "Gold"],
}

# name: (helmet, accent, suit, skin)
DRIVERS = {
    "Fox": ("#FF8A24", "#FFFFFF", "#2F6BE8", "#FFC08A"),
    "Bunny": ("#FBF7FF", "#FF62B0", "#FF8CC6", "#FFE6DC"),
    "Bear": ("#B9713B", "#FFC928", "#1FB5A8", "#E8B27D"),
    "Frog": ("#62D134", "#FFF06A", "#FFC928", "#B4EC7A"),
    "Bull": ("#E8332E", "#FFC928", "#F4F6FF", "#C98A62"),
    "Shark": ("#2B9BFF", "#FFFFFF", "#FF5A4E", "#CDEBFF"),
    "Robot": ("#FFD22E", "#2F3580", "#8D97B3", "#1B1F4B"),
    "Dragon": ("#8F4BF2", "#B6F23A", "#2F3580", "#D9BBFF"),
}
