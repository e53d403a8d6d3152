import commonStyles from './styles/common.css';
import epubStyles from './styles/epub.css';
import htmlStyles from './styles/html.css';
import pdfStyles from './styles/pdf.css';

/** In the order in which an export writes them. */
export const EXPORT_FORMATS = ['html', 'epub', 'pdf'] as const;

export type ExportFormat = (typeof EXPORT_FORMATS)[number];

/** A style sheet for exported works, which readers can edit. */
export interface ExportTemplate {
  /** Unique within its format. */
  id: string;
  name: string;
  /** Built in: every page load restores it. */
  isProtected: boolean;
  css: string;
}

export type ExportTemplateSet = Record<ExportFormat, ExportTemplate[]>;

export const DEFAULT_TEMPLATES: ExportTemplateSet = {
  html: [createDefault('html', htmlStyles)],
  epub: [createDefault('epub', epubStyles)],
  pdf: [createDefault('pdf', pdfStyles)],
};

function createDefault(format: ExportFormat, ownStyles: string): ExportTemplate {
  return {
    id: `default_${format}`,
    name: '默认',
    isProtected: true,
    css: `${commonStyles}\n${ownStyles}`,
  };
}
