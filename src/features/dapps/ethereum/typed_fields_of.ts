/*
 * Walks a typed message down to its leaves and gives each as a path with its text, such as
 * `orders[0].amount`. The declared types steer the walk beside the value, and the order is that of
 * the message's own keys.
 */
import { isJsonObject } from '#/core/utils/json_object';
import { writeJson } from '#/core/utils/write_json';
import { listTypeOf, type TypedDataTypes } from './typed_data_types';

type Field = readonly [path: string, value: string];

/**
 * The values in their order, without any that the types don't declare: those aren't signed. An empty list is one, too: who
 * sells for nothing has to see that.
 */
export function typedFieldsOf(types: TypedDataTypes, type: string, message: unknown): readonly Field[] {
  const fields: Field[] = [];
  // Null is kept for a name without declared members, so undefined means only that nobody has
  // looked it up yet.
  const members = new Map<string, ReadonlyMap<string, string> | null>();
  const membersOf = (name: string) => {
    const known = members.get(name);
    if (known !== undefined) {
      return known;
    }
    const declared = types.membersOf(name);
    const byName = declared && new Map(declared.map((member) => [member.name, member.type]));
    members.set(name, byName);
    return byName;
  };
  const add = (path: string, ofType: string, value: unknown): void => {
    const declared = membersOf(ofType);
    const list = declared ? null : listTypeOf(ofType);
    if (declared && isJsonObject(value)) {
      for (const [name, member] of Object.entries(value)) {
        const memberType = declared.get(name);
        if (memberType !== undefined) {
          add(path === '' ? name : `${path}.${name}`, memberType, member);
        }
      }
    } else if (list && Array.isArray(value) && value.length > 0) {
      for (const [place, item] of value.entries()) {
        add(`${path}[${place}]`, list.item, item);
      }
    } else {
      // What doesn't have the shape of its type ends here as well, such as a string where members
      // are declared: it is listed whole, not dropped.
      fields.push([path, typeof value === 'string' ? value : writeJson(value)]);
    }
  };
  add('', type, message);
  return fields;
}
