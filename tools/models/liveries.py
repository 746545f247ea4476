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
