/**
 * Whether one of the texts has a word in it that is `searchable`. Asked of each, it would take twice as long; with a blank
 * between them, a word could reach from one into the next.
 */
export const hasWord = (...texts: string[]) => `instr(searchable(concat_ws('|', ${texts})), ?)`;
