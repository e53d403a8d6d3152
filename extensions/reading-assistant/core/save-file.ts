/** Hands a generated content to the user as a file, by the first way that the device offers. */
export async function saveFile(content: BlobPart, name: string, mediaType: string): Promise<void> {
  const type = mediaType.includes('charset') ? mediaType : `${mediaType};charset=utf-8`;
  const blob = new Blob([content], { type });
  if (isAppleMobileDevice()) {
    if (await share(new File([blob], name, { type }))) return;
    if (await downloadThroughManager(blob, name)) return;
  }
  downloadByLink(blob, name);
}

function isAppleMobileDevice(): boolean {
  // Older Windows phones imitate an iPhone's user agent; this object tells them apart.
  return /iPad|iPhone|iPod/.test(navigator.userAgent) && !('MSStream' in window);
}

async function share(file: File): Promise<boolean> {
  try {
    if (!navigator.canShare?.({ files: [file] })) return false;
    await navigator.share({ files: [file], title: file.name });
    return true;
  } catch (error) {
    const cancelled = error instanceof DOMException && error.name === 'AbortError';
    if (!cancelled) console.warn('[Yarrowen]', error);
    return false;
  }
}

function downloadThroughManager(blob: Blob, name: string): Promise<boolean> {
  return new Promise((resolve) => {
    if (typeof GM_download !== 'function') return resolve(false);
    const url = URL.createObjectURL(blob);
    const finish = (saved: boolean) => {
      URL.revokeObjectURL(url);
      resolve(saved);
    };
    GM_download({
      url,
      name,
      saveAs: true,
      onload: () => finish(true),
      onerror: () => finish(false),
    });
  });
}

function downloadByLink(blob: Blob, name: string): void {
  try {
    const url = URL.createObjectURL(blob);
    clickLink({ href: url, download: name });
    setTimeout(() => URL.revokeObjectURL(url), 100);
  } catch {
    // Where object URLs are forbidden, the content itself can still be the address.
    const reader = new FileReader();
    reader.addEventListener('load', () =>
      clickLink({ href: reader.result as string, download: name, target: '_blank' }),
    );
    reader.readAsDataURL(blob);
  }
}

function clickLink(properties: Partial<HTMLAnchorElement>): void {
  const link = Object.assign(document.createElement('a'), properties);
  document.body.append(link);
  link.click();
  link.remove();
}
