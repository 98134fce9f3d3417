// Holds the precompiled headers that all modules share.
