// What is called already and isn't built yet. Whoever builds one moves it to its home and deletes it here.

/** Reads the shown tax-office application again. */
export const getDetail = (_fpqqlsh: string) => {}
