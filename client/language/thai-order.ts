let order: Intl.Collator | undefined;

/** Texts stand in the order of the Thai alphabet, whatever language they are shown in; a browser learns it at first use. */
export const inThaiOrder = (a: string, b: string): number => (order ??= new Intl.Collator('th')).compare(a, b);
