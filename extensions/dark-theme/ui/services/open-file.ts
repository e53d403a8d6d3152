interface OpenFileOptions {
  /** Without the dot. */
  extensions?: string[];
}

/** Lets the user choose a file, and gives its text, or nothing when it can't be read. */
export function openFile(
  { extensions = [] }: OpenFileOptions,
  callback: (text?: string) => void,
): void {
  const input = document.createElement('input');
  input.type = 'file';
  input.hidden = true;
  input.accept = extensions.map((extension) => `.${extension}`).join(',');
  input.onchange = () => {
    input.remove();
    input.files![0]!.text().then(callback, () => callback());
  };
  input.oncancel = () => input.remove();
  document.body.append(input);
  input.click();
}
