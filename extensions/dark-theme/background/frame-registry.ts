/** The states of a page's life; content scripts only report when it freezes and when it wakes. */
export const DocumentState = {
  ACTIVE: 0,
  PASSIVE: 1,
  HIDDEN: 2,
  FROZEN: 3,
  TERMINATED: 4,
  DISCARDED: 5,
} as const;

export interface FrameAddress {
  tabId: number;
  /** 0 for the tab's top frame. */
  frameId: number;
}

/** A content script in its document. */
export interface FrameRecord {
  documentId: string | null;
  scriptId: string;
  url: string;
  state: (typeof DocumentState)[keyof typeof DocumentState];
  darkThemeDetected: boolean;
  /** The number of the last broadcast that the frame has heard, or needed not hear. */
  timestamp: number;
}

/** The frames of all tabs whose content scripts are known. */
export class FrameRegistry {
  #tabs = new Map<number, Map<number, FrameRecord>>();

  hasTab(tabId: number): boolean {
    return this.#tabs.has(tabId);
  }

  getTabIds(): number[] {
    return [...this.#tabs.keys()];
  }

  /** The top frame first, then the others in the order of their ids. */
  getFrames(tabId: number): (FrameAddress & { frame: FrameRecord })[] {
    return [...(this.#tabs.get(tabId) ?? [])]
      .map(([frameId, frame]) => ({ tabId, frameId, frame }))
      .toSorted((a, b) => a.frameId - b.frameId);
  }

  getFrame({ tabId, frameId }: FrameAddress): FrameRecord | undefined {
    return this.#tabs.get(tabId)?.get(frameId);
  }

  setFrame({ tabId, frameId }: FrameAddress, frame: FrameRecord): void {
    const frames = this.#tabs.get(tabId) ?? new Map<number, FrameRecord>();
    this.#tabs.set(tabId, frames.set(frameId, frame));
  }

  removeTab(tabId: number): void {
    this.#tabs.delete(tabId);
  }

  /**
   * Removes the script's frame; with a top frame all others of its tab go too. By the time a page
   * says that it goes, the next one may have its place, so the place alone doesn't tell.
   */
  removeScript(scriptId: string): void {
    for (const [tabId, frames] of this.#tabs) {
      for (const [frameId, frame] of frames) {
        if (frame.scriptId !== scriptId) continue;
        frames.delete(frameId);
        if (frameId === 0 || frames.size === 0) this.#tabs.delete(tabId);
        return;
      }
    }
  }
}
