-- The colour of the interface, which follows the player to every device.
ALTER TABLE accounts ADD COLUMN ui_cor TEXT NOT NULL DEFAULT 'roxo';
