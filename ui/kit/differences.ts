/** The fields of `values` that differ from `other`. */
export const differences = <Form>(values: Partial<Form>, other: Partial<Form>) =>
  Object.fromEntries(
    Object.entries(values).filter(([name, value]) => value !== other[name as keyof Form]),
  ) as Partial<Form>;
