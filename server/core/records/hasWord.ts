/** Whether one of the texts has a word in it that is `searchable`. Asked of each, it would take twice as long. */
export const hasWord = (...texts: string[]) => `instr(searchable(concat_ws(' ', ${texts})), ?)`;
