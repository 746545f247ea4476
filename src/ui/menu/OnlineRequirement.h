#pragma once

/// For screens and tabs that need the backend: false, with a popup that says so, while it can't be reached.
bool RequireBackend();
