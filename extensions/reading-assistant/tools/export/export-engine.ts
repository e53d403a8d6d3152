/** Exports the open work in the formats that the reader has chosen. */
import { notifyAndLog } from '../../core/logged-request.ts';
import { Logger } from '../../core/logger.ts';
import { saveFile } from '../../core/save-file.ts';
import type { ExportFormat } from './default-templates.ts';
import { DocumentBuilder } from './document-builder.ts';
import { generateEPUB } from './epub-writer.ts';
import { escapeXML } from './escape-xml.ts';
import { printDocument } from './print-view.ts';
import printBaseStyles from './styles/print-base.css';
import { exportFormats } from './template-settings.ts';
import { ExportTemplateStore } from './template-store.ts';
import {
  AO3DOMParser,
  readSourceTitle,
  type ExportChapter,
  type ExportMetadata,
} from './work-page-reader.ts';

/**
 * The formats share this shape so that the export can run them alike. A generator may work at once
 * or return a promise, since the caller awaits either.
 */
type Generate = (
  metadata: ExportMetadata,
  chapters: ExportChapter[],
  css: string,
  /** Without its ending. */
  fileName: string,
) => void | Promise<void>;

/**
 * The type demands a generator for each format, so a new one in EXPORT_FORMATS must be added here,
 * too.
 */
const generators: Record<ExportFormat, Generate> = {
  html: generateHTML,
  epub: generateEPUB,
  pdf: generatePDF,
};

export const ExportEngine = {
  /** Writes one format after the other; one that fails is reported and stops none. */
  async executeExport(): Promise<void> {
    const formats = exportFormats.read();
    // With no format chosen the page isn't even read.
    if (formats.length === 0) return;
    Logger.info('Export', '正在提取网页内容，请稍候...');
    // The page is read once and the same objects go to each generator in turn, so a generator must
    // not change them.
    const metadata = AO3DOMParser.extractMetadata();
    const chapters = AO3DOMParser.extractChapters();
    const fileName = [readSourceTitle(), metadata.author].map(toFileName).join(' - ');
    for (const format of formats) {
      const css = ExportTemplateStore[format]?.getCurrentProfile().css ?? '';
      try {
        // Awaiting inside the `try` brings a rejected promise to the `catch`, and holds back the
        // next format until this one's promise has settled.
        await generators[format]?.(metadata, chapters, css, fileName);
      } catch (error) {
        const failure = `导出 ${format.toUpperCase()} 失败`;
        // Anything can be thrown, not just an Error, so other values are shown as text.
        const reason = error instanceof Error ? error.message : String(error);
        Logger.error('Export', failure, error);
        notifyAndLog(`${failure}: ${reason}`, '错误', 'error');
      }
    }
  },
};

function generateHTML(
  metadata: ExportMetadata,
  chapters: ExportChapter[],
  css: string,
  fileName: string,
): void {
  const text = DocumentBuilder.buildFullHTML(metadata, chapters);
  const body = `<div class="content-wrapper">${text}</div>`;
  void saveFile(createDocument(fileName, css, body), `${fileName}.html`, 'text/html');
}

async function generatePDF(
  metadata: ExportMetadata,
  chapters: ExportChapter[],
  css: string,
  fileName: string,
): Promise<void> {
  Logger.info('Export', '正在准备 PDF 打印视图，请在弹出的系统对话框中选择“另存为 PDF”...');
  // Nobody can open them on paper.
  const text = DocumentBuilder.buildFullHTML(metadata, chapters).replaceAll(
    '<details',
    '<details open',
  );
  const body = `<div class="pdf-export-container">${text}</div>`;
  // The base styles come first, so that the template's rules win over equally specific ones.
  await printDocument(createDocument(fileName, printBaseStyles + css, body), fileName);
}

/**
 * The title is plain text and is escaped here, while the body must arrive as finished markup. In
 * CSS an escaped slash still reads as a slash, so a quoted string with "</" in it keeps its value.
 */
function createDocument(title: string, css: string, body: string): string {
  // A template can come from somebody else's backup file: it must not end its style element.
  const styles = css.replaceAll('</', '<\\/');
  return `<!DOCTYPE html>
<html lang="zh-CN">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1.0">
<title>${escapeXML(title)}</title>
<style>
${styles}</style>
</head>
<body>${body}</body>
</html>`;
}

/** Systems forbid these characters in names of files. */
function toFileName(text: string): string {
  // Each forbidden character becomes one underscore: "Either/Or?" gives "Either_Or_". Title and
  // author are treated before they are joined.
  return text.replace(/[\\/:*?"<>|]/g, '_');
}
