/** Nobody looks for a part of a name that begins later. */
const places = JSON.stringify(Array.from({ length: 30 }, (_, place) => place + 1))

/**
 * Runs after a user is added, and again after a change once the old rows are deleted. `substr`
 * counts from 1, so "Anna" gives "anna", "nna", "na" and "a"; these differ in length and cannot
 * collide. Without a nickname the WeChat one is used. A closed user gets no rows, so closing takes
 * them out of both lists. `nullif` is needed because `json_each` fails on an empty string but
 * yields no rows for null.
 */
const enter = `
  insert into name_endings
    select substr(name, value), new.id
    from (select lower(iif(new.nickname = '', new.nickname_wechat, new.nickname)) as name), json_each('${places}')
    where value <= length(name) and new.closed_at = 0;
  insert into user_interests
    select distinct value ->> 'id', new.id from json_each(nullif(new.interest_arr, '')) where new.closed_at = 0;`

/**
 * Writing to `crowd_labels` also fires `label_added`, which counts the tag in `moods`. On a change
 * the deletes fire `label_removed` first, so a label that stays goes down by one and up again.
 */
const enterGroup = `
  insert into crowd_endings
    select distinct lower(substr(new.crowd_name, value)), new.session_code from json_each('${places}')
    where value <= length(new.crowd_name);
  insert into crowd_labels
    select distinct value ->> 'title', new.session_code from json_each(nullif(new.crowd_labels, ''));`

/**
 * An empty `use_label` becomes null, and so does the title. `title = null` matches no row, so
 * nothing is counted down for it.
 */
const tagOf = (row: 'old' | 'new') => `nullif(${row}.use_label, '') ->> 'title'`

/**
 * A new title starts at 1 and a known one goes from, say, 3 to 4. The `where` keeps out null
 * titles, and SQLite also needs one there, or it would read `on conflict` as part of a join.
 */
const useTag = (tag: string) => `
  insert into moods (title, use_number) select tag, 1 from (select ${tag} as tag) where tag is not null
    on conflict (title) do update set use_number = use_number + 1;`
/**
 * In `tag_changed` this follows the countdown of the old tag: moving from a tag at 5 to one at 2
 * leaves 4 and 3.
 */
const wearTag = useTag(tagOf('new'))

/**
 * Keep what lists are found by in step with `users`, `crowds` and `letters`, whoever changes these. They belong to the
 * connection and not to the file, so they need no migration.
 */
export const triggers = `
  create temp trigger user_added after insert on users begin ${enter} ${wearTag} end;
  create temp trigger user_changed after update of nickname, nickname_wechat, interest_arr, closed_at on users begin
    delete from name_endings where user_id = new.id;
    delete from user_interests where user_id = new.id;
    ${enter}
  end;
  create temp trigger tag_changed after update of use_label on users begin
    update moods set use_number = use_number - 1 where title = ${tagOf('old')};
    ${wearTag}
  end;
  create temp trigger crowd_added after insert on crowds begin ${enterGroup} end;
  create temp trigger crowd_changed after update of crowd_name, crowd_labels on crowds begin
    delete from crowd_endings where session_code = new.session_code;
    delete from crowd_labels where session_code = new.session_code;
    ${enterGroup}
  end;
  create temp trigger label_added after insert on crowd_labels begin ${useTag('new.title')} end;
  create temp trigger label_removed after delete on crowd_labels begin
    update moods set use_number = use_number - 1 where title = old.title;
  end;
  -- A refused letter is its sender's alone.
  create temp trigger letter_added after insert on letters begin
    update members set newest = new.id
      where session_code = new.session_code and (new.state <> -1 or user_id = new.initiate_id);
    update crowds set newest = new.id, written = written + 1 where session_code = new.session_code;
  end;
  -- Users, groups and letters from before these were kept.
  update users set nickname = nickname where not exists (select * from name_endings);
  update crowds set crowd_name = crowd_name where not exists (select * from crowd_endings);
  update crowds set (newest, written) = (
    select ifnull(max(id), 0), count(*) from letters where session_code = crowds.session_code
  ) where written = 0;
  update members set newest = ifnull((
    select id from letters
      where session_code = members.session_code and (state <> -1 or initiate_id = user_id)
      order by id desc limit 1
  ), 0) where newest = 0;`
