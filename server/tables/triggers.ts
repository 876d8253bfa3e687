/** Nobody looks for a part of a name that begins later. */
const places = JSON.stringify(Array.from({ length: 30 }, (_, place) => place + 1))

const enter = `
  insert into name_endings
    select substr(name, value), new.id
    from (select lower(iif(new.nickname = '', new.nickname_wechat, new.nickname)) as name), json_each('${places}')
    where value <= length(name) and new.closed_at = 0;
  insert into user_interests
    select distinct value ->> 'id', new.id from json_each(nullif(new.interest_arr, '')) where new.closed_at = 0;`

const tagOf = (row: 'old' | 'new') => `nullif(${row}.use_label, '') ->> 'title'`

const wearTag = `
  insert into moods (title, use_number) select tag, 1 from (select ${tagOf('new')} as tag) where tag is not null
    on conflict (title) do update set use_number = use_number + 1;`

/**
 * Keep what lists are found by in step with `users` and `letters`, whoever changes these. They belong to the connection
 * and not to the file, so they need no migration.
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
  -- A refused letter is its sender's alone.
  create temp trigger letter_added after insert on letters begin
    update members set newest = new.id
      where session_code = new.session_code and (new.state <> -1 or user_id = new.initiate_id);
  end;
  -- Users and letters from before these were kept.
  update users set nickname = nickname where not exists (select * from name_endings);
  update members set newest = ifnull((
    select id from letters
      where session_code = members.session_code and (state <> -1 or initiate_id = user_id)
      order by id desc limit 1
  ), 0) where newest = 0;`
