/** What is stored of the floating button. */
import type { TranslationMode } from './custom-events.ts';
import { Setting } from './setting.ts';
import { coordinate, mapOf, record, text } from './value-guards.ts';

export type FabAction =
  | 'toggle_panel'
  /** Starts or stops full-page translation; offered in full-page mode only. */
  | 'toggle_translate'
  | 'clear_cache'
  | 'export_work'
  | 'none';

export type FabGesture = 'click' | 'double_click' | 'long_press' | 'right_click';

export type FabActions = Record<TranslationMode, Record<FabGesture, FabAction>>;

/** Of the button's top left corner, in pixels from that of the visible area. */
export interface Position {
  x: number;
  y: number;
}

/** Where the button was left, and on which screen. Earlier versions did not store that. */
export type Place = Position & { width?: number; height?: number };

const DEFAULT_ACTIONS: FabActions = {
  unit: {
    click: 'toggle_panel',
    double_click: 'none',
    long_press: 'toggle_panel',
    right_click: 'toggle_panel',
  },
  full_page: {
    click: 'toggle_translate',
    double_click: 'none',
    long_press: 'toggle_panel',
    right_click: 'toggle_panel',
  },
};

const gestures = mapOf(text);

export const buttonSettings = {
  /** A backup file can lack the row of a mode. */
  actions: new Setting<Partial<FabActions>>(
    'ao3_fab_actions',
    DEFAULT_ACTIONS,
    // Without this row, no gesture would open the panel.
    record({ unit: gestures }, { full_page: gestures }),
  ),
  place: new Setting<Place | undefined>(
    'ao3_fab_position',
    undefined,
    record({ x: coordinate, y: coordinate }, { width: coordinate, height: coordinate }),
  ),
};
