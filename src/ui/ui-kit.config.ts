/** One look on every device; modals take signal inputs; alerts and toasts may hold bold marks, their filled-in texts are escaped. */
export const uiKitConfig = {
  mode: 'ios',
  useSetInputAPI: true,
  innerHTMLTemplatesEnabled: true,
  focusManagerPriority: ['heading'] as 'heading'[],
} as const;
