/** Reports presses anywhere else in the page until the returned function is called. */
export function watchOutsidePresses(element: Node, onPress: () => void): () => void {
  const hear = (press: Event) => {
    if (!press.composedPath().includes(element)) onPress();
  };
  window.addEventListener('mousedown', hear, { passive: true });
  return () => window.removeEventListener('mousedown', hear);
}
