/** The release number, which the settings panel shows, and its date. */
export const SCRIPT_VERSION = '1.9.0-2026-05-25';
