/** Settles once the page has shown some of its content. */
export function firstPaint(): Promise<void> {
  return new Promise((resolve) => {
    const observer = new PerformanceObserver(() => {
      observer.disconnect();
      resolve();
    });
    observer.observe({ type: 'paint', buffered: true });
  });
}

export function hasPainted(): boolean {
  return performance.getEntriesByType('paint').length > 0;
}
