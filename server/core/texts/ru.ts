/** The table of the words that readers of this language meet; what it lacks is said in English. */
export default {
  销售单: 'Продажа',
} satisfies Record<string, string>;
