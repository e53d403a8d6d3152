/*
 * Draws the popup: a loader until the data is ready, then one of two layouts, both given the same
 * props.
 */
import { isMobile } from '../../shared/platform.ts';
import { compose, m, withForms, withState } from '../tessaline/index.ts';
import type { Child } from '../tessaline/index.ts';
import { ClassicPopupBody } from './classic/popup-body.ts';
import { Loader } from './loader.ts';
import type { PopupProps } from './popup-props.ts';
import { RedesignedPopupBody } from './redesigned/popup-body.ts';

export const Body = compose(
  (props: PopupProps): Child => {
    const { isReady, settings } = props.data;
    if (!isReady) return m('body', null, m(Loader, { complete: false }));
    // Mobile gets the redesigned layout whatever the setting says; elsewhere previewNewDesign
    // chooses.
    const isRedesigned = isMobile || settings.previewNewDesign;
    return m(isRedesigned ? RedesignedPopupBody : ClassicPopupBody, props);
  },
  withState,
  withForms,
);
