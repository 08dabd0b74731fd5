/** Vant marks a popup's backdrop as a focusable button without a name. These props take both marks off. */
export const overlayProps: object = { role: undefined, tabindex: undefined }
