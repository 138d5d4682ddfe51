/** One look on every device; modals take signal inputs. */
export const uiKitConfig = {
  mode: 'ios',
  useSetInputAPI: true,
  // Texts of users and servers are no markup, in messages and in the choices of a list.
  innerHTMLTemplatesEnabled: false,
  focusManagerPriority: ['heading'] as 'heading'[],
} as const;
