/** One form for each of a companion's games, of which one is being edited. */
export interface GameForms<Form> {
  games: readonly string[];
  /** Also holds the forms of games that were removed. */
  forms: ReadonlyMap<string, Form>;
  edited: string;
}

/** Selects the game for editing; a game that isn't listed is appended with the given form. */
export function chooseGame<Form>(state: GameForms<Form>, game: string, form: Form): GameForms<Form> {
  if (state.games.includes(game)) return { ...state, edited: game };
  return { games: [...state.games, game], forms: new Map(state.forms).set(game, form), edited: game };
}

/** The last remaining game can't be removed. */
export function removeGame<Form>(state: GameForms<Form>, game: string): GameForms<Form> {
  const games = state.games.filter((other) => other !== game);
  const [first] = games;
  return first === undefined ? state : { ...state, games, edited: state.edited === game ? first : state.edited };
}

/** Changes the edited game's form. */
export function editForm<Form>(state: GameForms<Form>, change: Partial<Form>): GameForms<Form> {
  const form = state.forms.get(state.edited);
  return form ? { ...state, forms: new Map(state.forms).set(state.edited, { ...form, ...change }) } : state;
}

/** The forms of the listed games, in their order. */
export const listedForms = <Form>({ games, forms }: GameForms<Form>): Form[] =>
  games.flatMap((game) => forms.get(game) ?? []);
