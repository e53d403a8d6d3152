/*
 * Picks an icon by the automation's mode: a watch with the present time, a sun or moon for the
 * location, or a screen for the rest. The time is read at each drawing, and no timer runs here, so
 * the icon moves on only when it is drawn again.
 */
import { AutomationMode } from '../../shared/settings.ts';
import type { SettingsRecord } from '../../shared/settings.ts';
import { isNightAtLocation } from '../../shared/sun-times.ts';
import { WatchIcon } from '../controls/icons/watch-icon.ts';
import { m } from '../tessaline/index.ts';
import type { Child } from '../tessaline/index.ts';
import { drawIcon, MoonIcon, SunIcon } from './sun-moon-icons.ts';

const color = 'white';

/** Shows what the automation goes by, and how that stands now. */
export function AutomationIcon({
  automation,
  location,
}: Pick<SettingsRecord, 'automation' | 'location'>): Child {
  const date = new Date();
  if (automation.mode === AutomationMode.TIME) {
    return m(WatchIcon, { hours: date.getHours(), minutes: date.getMinutes(), color });
  }
  if (automation.mode === AutomationMode.LOCATION) return m(SunMoonIcon, { date, ...location });
  // A mode of NONE ends up here too.
  return m(SystemIcon);
}

interface SunMoonIconProps {
  date: Date;
  latitude: number | null;
  longitude: number | null;
}

function SunMoonIcon({ date, latitude, longitude }: SunMoonIconProps): Child {
  // Compared with null, because 0 is a real coordinate, on the equator or the prime meridian. With
  // only one of the two known, it still draws the question mark.
  if (latitude === null || longitude === null) {
    const font = { 'font-size': 14, 'font-weight': 'bold', 'text-anchor': 'middle' };
    return drawIcon(m('text', { x: 8, y: 13, fill: color, ...font }, '?'));
  }
  return m(isNightAtLocation(latitude, longitude, date) ? MoonIcon : SunIcon, { color });
}

function SystemIcon(): Child {
  const d = 'M2,3 h12 v8 h-12 Z M8,11 v2.5 M5.5,13.5 h5';
  return drawIcon(m('path', { d, 'fill': 'none', 'stroke': color, 'stroke-width': 1.5 }));
}
