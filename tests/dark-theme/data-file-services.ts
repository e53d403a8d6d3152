// One bundle of both, so that a test sees what the developer's texts do to the data files.
export { ConfigManager } from '../../extensions/dark-theme/background/config-manager.ts';
export { DevTools } from '../../extensions/dark-theme/background/dev-tools.ts';
