/*
 * Draws the developer tools page, with a tab for each of four fix files, an advanced tab and the
 * overlay. The engine of the current theme decides which tab is open at first, and from then on
 * the choice is the component's own state. The file tabs differ in the type, parser, formatter and
 * starting fix that are merged into the page's props, so one generic editor serves all four.
 */
import { isMobile } from '../../shared/platform.ts';
import type { ThemeEngine } from '../../shared/settings.ts';
import type { SiteFixRecord } from '../../shared/site-fixes/records.ts';
import {
  formatDetectorHints,
  formatDynamicThemeFixes,
  formatInversionFixes,
  formatStaticThemes,
  parseDetectorHints,
  parseDynamicThemeFixes,
  parseInversionFixes,
  parseStaticThemes,
} from '../../shared/site-fixes/vocabularies.ts';
import { Button } from '../controls/button.ts';
import { Overlay } from '../controls/overlay.ts';
import { TabPanel } from '../controls/tab-panel.ts';
import { PageHeader } from '../page-header.ts';
import type { PageBodyProps } from '../page-props.ts';
import { getCurrentThemePreset } from '../services/current-theme-preset.ts';
import { m, useState, withState } from '../tessaline/index.ts';
import type { Child } from '../tessaline/index.ts';
import { ConfigEditorTabs } from './config-editor-tabs.ts';
import type { DevToolsProps, FixFile } from './devtools-props.ts';
import {
  createDetectorHint,
  createDynamicThemeFix,
  createInversionFix,
  createStaticTheme,
} from './new-fixes.ts';

/**
 * Both filter engines use the inversion fixes and so share a tab. The values have to match the ids
 * given to the tabs in `Body`, or no tab would be open at first.
 */
const initialTabs: Record<ThemeEngine, string> = {
  dynamicTheme: 'dynamic-editor',
  staticTheme: 'static-editor',
  cssFilter: 'filter-editor',
  svgFilter: 'filter-editor',
};

export const Body = withState((props: DevToolsProps): Child => {
  const { engine } = getCurrentThemePreset(props).theme;
  // This is only the initial state: a later change of engine does not take the user away from the
  // chosen tab.
  const { state, setState } = useState({ activeTabId: initialTabs[engine] });

  // The type parameter ties a file's parser, formatter and creator to the same kind of fix, so
  // that those of two files cannot be mixed.
  function drawFileTab<Fix extends SiteFixRecord>(
    id: string,
    label: string,
    file: FixFile<Fix>,
  ): Child {
    // The editor is passed as a child of the tab, which leaves its children out while inactive, so
    // only the open file has its editor drawn. The file's fields are spread last and would win
    // over props of the same name.
    return m(TabPanel.Tab, { id, label }, m(ConfigEditorTabs<Fix>, { ...props, ...file }));
  }

  return m(
    'body',
    null,
    m(PageHeader, { title: 'Developer Tools' }),
    m(
      'main',
      null,
      m(
        TabPanel,
        {
          activeTabId: state.activeTabId,
          onTabChange: (activeTabId) => setState({ activeTabId }),
        },
        drawFileTab('dynamic-editor', 'Dynamic Theme Editor', {
          type: 'dynamic',
          parse: parseDynamicThemeFixes,
          format: formatDynamicThemeFixes,
          create: createDynamicThemeFix,
        }),
        drawFileTab('filter-editor', 'Inversion Fix Editor', {
          type: 'filter',
          parse: parseInversionFixes,
          format: formatInversionFixes,
          create: createInversionFix,
        }),
        drawFileTab('static-editor', 'Static Theme Editor', {
          type: 'static',
          parse: parseStaticThemes,
          format: formatStaticThemes,
          create: createStaticTheme,
        }),
        drawFileTab('detector-editor', 'Detector Hints Editor', {
          type: 'detector',
          parse: parseDetectorHints,
          format: formatDetectorHints,
          create: createDetectorHint,
        }),
        m(TabPanel.Tab, { id: 'advanced', label: 'Advanced' }, m(AdvancedTab, props)),
      ),
    ),
    m(Overlay),
  );
});

function AdvancedTab({ data, actions }: PageBodyProps): Child {
  const { previewNewDesign } = data.settings;
  // Both flags go into one change. `previewNewestDesign` is turned off whichever way the switch
  // goes, so it cannot stay on beside the design chosen here.
  const switchDesign = () =>
    actions.changeSettings({ previewNewDesign: !previewNewDesign, previewNewestDesign: false });
  return m(
    'div',
    { class: 'buttons' },
    // Phones always show the new one.
    isMobile
      ? null
      : m(
          Button,
          { class: 'preview-design-button', onclick: switchDesign },
          previewNewDesign ? 'Switch to old design' : 'Enable design prototype',
        ),
  );
}
