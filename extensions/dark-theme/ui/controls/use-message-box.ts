import { getComponentContext, m } from '../tessaline/index.ts';
import type { Child } from '../tessaline/index.ts';
import { MessageBox, type MessageBoxProps } from './message-box.ts';

type Message = Omit<MessageBoxProps, 'onCancel'>;

interface MessageBoxHandle {
  show: (message: Message) => void;
  /** Belongs into what the component draws. */
  messageBox: Child;
}

/** Gives a component a message box, which every answer hides. `onHide` runs after that. */
export function useMessageBox(onHide?: () => void): MessageBoxHandle {
  const context = getComponentContext()!;
  const store = context.getStore<{ message?: Message | null }>();
  function setMessage(message: Message | null): void {
    store.message = message;
    context.refresh();
  }
  function hide(): void {
    setMessage(null);
    onHide?.();
  }
  const { message } = store;
  return {
    show: setMessage,
    messageBox: message && m(MessageBox, { ...message, onCancel: hide }),
  };
}
