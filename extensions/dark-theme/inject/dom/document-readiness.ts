import { callSafely } from './call-safely.ts';

type Listener = () => void;

const readyStateListeners = new Set<Listener>();
const readyStateCompleteListeners = new Set<Listener>();

let domReadyTest = (): boolean => document.readyState !== 'loading';

/** Whether the page's markup is parsed, or counts as parsed. */
export function isDOMReady(): boolean {
  return domReadyTest();
}

/** Replaces the test for the rest of the page's life. */
export function setIsDOMReady(test: () => boolean): void {
  domReadyTest = test;
}

/** Calls back once the markup is parsed, at once if it is. */
export function addDOMReadyListener(listener: Listener): void {
  if (isDOMReady()) {
    listener();
    return;
  }
  readyStateListeners.add(listener);
  watchReadyState();
}

export function removeDOMReadyListener(listener: Listener): void {
  readyStateListeners.delete(listener);
}

/** Whether the page has loaded with its images and style sheets. */
export function isReadyStateComplete(): boolean {
  return document.readyState === 'complete';
}

/** Calls back once the page has loaded completely, at once if it has. */
export function addReadyStateCompleteListener(listener: Listener): void {
  if (isReadyStateComplete()) {
    listener();
    return;
  }
  readyStateCompleteListeners.add(listener);
  watchReadyState();
}

export function cleanReadyStateCompleteListeners(): void {
  readyStateCompleteListeners.clear();
}

function watchReadyState(): void {
  document.addEventListener('readystatechange', onReadyStateChange);
}

function onReadyStateChange(): void {
  if (!isDOMReady()) return;
  runAndEmpty(readyStateListeners);
  if (!isReadyStateComplete()) return;
  document.removeEventListener('readystatechange', onReadyStateChange);
  runAndEmpty(readyStateCompleteListeners);
}

function runAndEmpty(listeners: Set<Listener>): void {
  listeners.forEach(callSafely);
  listeners.clear();
}
